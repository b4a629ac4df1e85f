-- Factors of the damage formulas. All of them are neutral: a hit takes what the tables say.

C1, C2, C3, C4, C5 = 1, 1, 1, 1, 1
C6, C7, C8, C9, C10 = 1, 1, 1, 1, 1
C11, C12, C13, C14, C15 = 1, 1, 1, 1, 1
C16, C17, C18, C19, C20 = 1, 1, 1, 1, 1
C21, C22, C23, C24, C25 = 1, 1, 1, 1, 1
C26 = { 1 }
