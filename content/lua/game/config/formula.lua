-- Factors of the damage formulas. All of them are neutral: a hit takes what the tables say.

-- Attack and defence: as they are, whatever the gap between the levels (C2 to C5) or the attacks (C12 to C15).
C1, C2, C3, C4, C5 = 1, 0, 0, 0, 0
C11, C12, C13, C14, C15 = 1, 0, 0, 0, 0

-- Luck: the rate is the attribute itself, for beside a C7 of this size no level counts.
C6, C7 = 1, 1e9
C8, C9, C10 = 1, 1, 1

-- The rate of hits, from 0 to 1: hit against dodge, each with the level added (C19).
C16, C17, C18, C19, C20 = 1, 1, 0, 1, 0

-- No damage comes on top for the balance of attack and defence (C23, C24), and none by chance (C25).
C21, C22, C23, C24, C25 = 1, 1, 0, 0, 0

-- For scripts.
C26 = { 1 }
