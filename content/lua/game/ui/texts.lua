-- The ids of the texts that scripts show. Templates name theirs themselves.

Quit, Notice = 20003, 20004
Connecting, ServerSilent, UnknownPlayer, BeginAnew = 20502, 20503, 20504, 20505
Cancel, SignedInElsewhere, AskQuit = 20506, 20507, 20517
ConnectionLost, Reconnect = 20521, 20522
SignOut, AskSignOut = 20579, 20580

-- Cards and decks
DeckNumber, IntoDeck, InDeck, DeckRefused = 20531, 20533, 20534, 20538
FirstCardKind = 20541 -- the others follow in the order of CardType
HitPoints, Damage, HitsEvery, Range = 20551, 20552, 20553, 20554
Speed, StandsFor, Radius, Lasts = 20555, 20556, 20557, 20558
Seconds, Metres, MetresASecond = 20561, 20562, 20563

-- The way into a battle
OffToTheMeadow, Computer = 20592, 20607
NoSuchStage, DeckNotValid, NoOpponent, NoBattle, BattleLost = 20593, 20594, 20595, 20596, 20597

-- In a battle
Fight, Paused, BattleGoesOn = 20611, 20612, 20613
PickCard, PlaceCard, NoEnergy, CardRefused = 20617, 20618, 20619, 20621
TooFar, OffTheBoard, TooCloseToBase = 20620, 20623, 20624

-- After it
Victory, Defeat, Draw = 20631, 20632, 20633
ExperienceGained, MarblesFound = 20634, 20636
NotShared, NoSuchCode, ReplayUnreadable = 20649, 20650, 20651
