-- How companions keep to their leader. Distances are squares of metres.

PetFormRangeSq = 2.25
PetFormRangeRunSq = 9
PetFastRangeSq = 25
PetFightRangeSq = 1225
PetExpressRangeSq = 2025
PetFormRadian = 0.7854

FORMATION = {
  num = 1,
  form_1 = { 0, -1.5 },
}
