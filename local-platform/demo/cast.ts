// The ids of the people of `world/demo-people.ts` who have a part in the demo.
export const [ann, tom, priya, helen] = [34, 35, 38, 42];
export const [maria, george, joan, nadia] = [61, 62, 71, 81];
export const [wei, lily, max] = [72, 105, 106];
export const [james, nora, henry, edith, aisha, patrick] = [101, 103, 104, 107, 109, 110];
export const [hannah, kenji, clara] = [113, 114, 117];
