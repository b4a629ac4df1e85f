-- How companions keep to their leader. Distances are squares of metres.

PetFormRangeSq = 2.25
PetFormRangeRunSq = 9
PetFastRangeSq = 25
PetFightRangeSq = 64
PetExpressRangeSq = 2025
PetFormRadian = 0.7854

-- x and z of each place, for one, two and three of them. Positive z is behind; small toys keep a quarter of the distance.
FORMATION = {
  num = 3,
  form_1 = { 0, 6 },
  form_2 = { -4, 5, 4, 5 },
  form_3 = { -5, 5, 5, 5, 0, 8 },
}
