-- The ids of the texts that scripts show. Templates name theirs themselves.

Notice = 20004
Connecting = 20502
ServerSilent = 20503
UnknownPlayer = 20504
BeginAnew = 20505
Cancel = 20506
SignedInElsewhere = 20507
DiskFull = 20508
FilesHeld = 20509
PlayerNotSaved = 20513
AskQuit = 20517
ConnectionLost = 20521
Reconnect = 20522
SignOut = 20579
AskSignOut = 20580

-- Cards and decks
DeckNumber = 20531
IntoDeck = 20533
InDeck = 20534
DeckRefused = 20538
FirstCardKind = 20541 -- the others follow in the order of CardType
HitPoints = 20551
Damage = 20552
HitsEvery = 20553
Range = 20554
Speed = 20555
StandsFor = 20556
Radius = 20557
Lasts = 20558
Width = 20559
DamageToTowers = 20560
Seconds = 20561
Metres = 20562
MetresASecond = 20563
DecimalSign = 20564

-- The way into a battle
OffToTheMeadow = 20592
Computer = 20607
PlayerNumber = 20608
NoSuchStage = 20593
DeckNotValid = 20594
NoOpponent = 20595
NoBattle = 20596
BattleLost = 20597
OtherVersion = 20599

-- In a battle
Fight = 20611
Paused = 20612
BattleGoesOn = 20613
PickCard = 20617
PlaceCard = 20618
NoEnergy = 20619
CardRefused = 20621
TooFar = 20620
OffTheBoard = 20623
TooCloseToBase = 20624

-- After it
Victory = 20631
Defeat = 20632
Draw = 20633
ExperienceGained = 20634
MarblesFound = 20636
LastBattle = 20638
ReplayOutdated = 20645
NotShared = 20649
NoSuchCode = 20650
ReplayUnreadable = 20651
