/** What the advertisements of the sample boards say. */
export type Concept = {
  /**
   * Entries can share an angle. messagingOf groups a week's ads by this exact text, and
   * SPRINT_IDEAS and the order of angles are keyed by it, so it has to be spelt the same
   * everywhere.
   */
  readonly angle: string
  readonly headline: string
  readonly description: string
  readonly benefit: string
  /**
   * Reaches the page for a winner alone: adRecordOf puts null in its place for other ads.
   */
  readonly why: string
  /**
   * Serves as the next step for the ad that costs the most in the latest week, and as the note of
   * an angle that has a winner.
   */
  readonly iterate: string
}

/**
 * What the ads of one angle have in common. It is spread into the concepts below and gives
 * SPRINT_IDEAS a key, so a changed angle text reaches both at once.
 */
const HEAR = {
  angle: 'Hear the difference',
  benefit: 'A room in which people understand each other',
  why: 'The sound changes in the first two seconds, before anybody can scroll on.',
}
const BEFORE = {
  angle: 'Before and after',
  benefit: 'A proof that can be seen',
  why: 'Both halves show the same room, so the change explains itself.',
}
const MEASURED = {
  angle: 'Measured, not guessed',
  benefit: 'Certainty before buying',
  why: 'One number answers the question that most people ask first.',
}
const FITTED = {
  angle: 'Up in an afternoon',
  benefit: 'No craftsman and no dust',
  why: 'It shows the last screw, which is where people expect the trouble.',
}
const QUIET = {
  angle: 'Quiet for learning',
  benefit: 'Lessons that reach the last row',
  why: 'A teacher speaks, and not the brand.',
}

/**
 * The tuple type promises a first entry, which liveAds needs as its fallback. liveAds picks by
 * seed % length: with eight entries, seed 13 gets index 5, the sixth. Another number of entries
 * changes the remainders and so gives running ads other concepts.
 */
export const CONCEPTS: readonly [Concept, ...Concept[]] = [
  {
    ...HEAR,
    headline: 'Clap once, and listen',
    description: 'A clap in an empty hall, then the same clap under felt panels.',
    iterate: 'Record it in a classroom, too.',
  },
  {
    ...MEASURED,
    headline: 'Your room in one number',
    description: 'The sound level meter counts down while the panels go up.',
    iterate: 'Begin with the number, and show the device later.',
  },
  {
    ...BEFORE,
    headline: 'Same room, half the noise',
    description: 'The left half of the picture is bare, and the right half has panels.',
    iterate: 'Try it with the oak panels.',
  },
  {
    ...FITTED,
    headline: 'Six panels, one ladder',
    description: 'Two people hang six panels in a single take.',
    iterate: 'Cut it to fifteen seconds.',
  },
  {
    ...QUIET,
    headline: 'They hear every word',
    description: 'A teacher tells what changed after the holidays.',
    iterate: 'Ask a pupil the same question.',
  },
  {
    ...HEAR,
    headline: 'This is what 0.6 seconds sound like',
    description: 'Four notes of a cello in two rooms, one after the other.',
    iterate: 'Write the two times on the picture.',
  },
  {
    ...BEFORE,
    headline: 'What the corner was hiding',
    description: 'A slow pan from a bare corner to one with a trap.',
    iterate: 'End on the price.',
  },
  {
    ...MEASURED,
    headline: 'We measured 212 rooms',
    description: 'A carousel with the loudest room of each kind.',
    iterate: 'Turn each room into an ad of its own.',
  },
]

/** What a sprint plans for an angle. */
export const SPRINT_IDEAS: Readonly<Record<string, string>> = {
  [HEAR.angle]: 'Two rooms and one sound, with the sound switched on from the start.',
  [BEFORE.angle]: 'Rooms that people know: a kitchen, a hallway, a meeting room.',
  [MEASURED.angle]: 'The number first, in the largest letters that fit.',
  [FITTED.angle]: 'One take without a cut, from the box to the wall.',
  [QUIET.angle]: 'Teachers and pupils in their own words.',
}
