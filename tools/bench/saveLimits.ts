/** What is promised for the busy coach on a slow phone. Times are in ms. */
export const LIMITS = {
  /** Times the plain transfer of the same rows. */
  fromServer: 2,
  /** Times the reading and parsing of the same document as plain JSON. */
  fromCopy: 1.5,
  /** While the indexes and the first copy are being made. */
  usualTap: 200,
  worstTap: 1000,
  redrawsByPoll: 0,
  /** The action, the stash, the save, the copy and React's redraws together. */
  mark: 50,
  longestTask: 50,
  requestsOfMark: 1,
  /** An animation that needs the page for every frame takes three times as many. */
  framesOfMark: 12,
} as const;
