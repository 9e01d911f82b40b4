/** People to try the application as. They sign in by code; the mails lie in the outbox. */
export const demoUsers = [
  { email: "admin@example.org", firstName: "Ada", lastName: "Moss", roles: ["admin"] },
  { email: "ann@example.org", firstName: "Ann", lastName: "Lee", roles: [] },
  { email: "ben@example.org", firstName: "Ben", lastName: "Hill", roles: ["contributor"] },
];

/** Songs are counted from the start of the library. */
export const demoLists = [
  { owner: "ann@example.org", name: "Sunday jam", songs: [0, 3, 5, 8, 13, 21, 34, 55], sharedWith: "ben@example.org" },
  { owner: "ann@example.org", name: "Learning", songs: [1, 2, 4] },
  { owner: "ben@example.org", name: "The slow ones", songs: [7, 11, 18, 29] },
];

export const demoMedleys = [{ owner: "ann@example.org", bpm: 96, songs: [0, 5, 13] }];

/** Copies of library songs, for their owners to change. */
export const demoCopies = [
  { owner: "ann@example.org", song: 2 },
  { owner: "ben@example.org", song: 7 },
];
