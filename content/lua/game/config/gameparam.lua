-- Numbers that the compiled game reads at its start.

Stage = {
  SearchTargetInter = 0.5, -- seconds between two looks for a target
}

AttributeCalc = {
  C1 = 0.1,
  C2 = 200,
  Difficulty = { 1, 1, 1 },
}

BattleReport = {
  BattleReportMaxCount = 20, -- replays kept; 0 keeps none
}

NetManager = {
  KeyFrameInterval = 0.99, -- seconds
  MaxAllowDelay = 15,      -- seconds of silence before the game connects again
  SyncUnitDamageData = 1,
  SyncUnitDamageHp = 800,
}

FpsManager = {
  FpsBenchmarkValue = 18, -- frames a second; fewer count as slow
  FpsBenchmarkTime = 20,  -- seconds
  FpsBenchmarkLowFramerateRate = 0.6,
  GfxQualitySettingTipsMaxTimeOneDay = 2,
}

-- Effects of this name that a unit shows at once.
HitEffectLimit = {
  Count = 1,
  Limit_1 = { Name = 'Hit_Spark', Count = 3 },
}

-- What hangs over a unit: "_" and type, kind, side (1 own, 2 enemy) and 1 for a base.
HUD = {
  DefaultLocator = 'HudPoint',
  CustomLocator = 'HudPointHigh',
  PrefabList = {
    _0010 = 'unithud_own', _1010 = 'unithud_own', _2010 = 'unithud_own', _3010 = 'buildinghud_own',
    _0020 = 'unithud_enemy', _1020 = 'unithud_enemy', _2020 = 'unithud_enemy', _3020 = 'buildinghud_enemy',
    _3011 = 'basehud_own', _3021 = 'basehud_enemy',
  },
}
