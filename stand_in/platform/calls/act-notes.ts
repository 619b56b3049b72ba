import type { Script } from './call-scripts'

/** What an agent writes down about each act, in the order of the acts. */
export const ACT_NOTES: Readonly<Record<Script, readonly string[]>> = {
  client: [
    'In {room} the sound hangs for **{seconds} seconds**; {target} would be right for conversation. The ceiling alone halves it.',
    'The street is heard in {room}, at {level} decibels on average. A silencer in the duct comes first, new windows later.',
    'No more gray: slotted wood below the shoulder and cloth above it. Samples come by {day}.',
    '{room} costs about **€{money}** with the fitting. A tenth is kept aside for what may be behind the wall.',
    'The work in {room} takes {weeks} days, which don’t have to be in a row.',
    'Everybody listened to {room} as it is today, and as it could be.',
    'Foam was tried in {room} before, and nothing changed. The contract will name a number: {target} seconds.',
    '{room} is nearly empty in the morning and full from eleven on. A curtain would serve both.',
  ],
  planning: [
    '**{project}** waits for the height under the beams, due by {day}.',
    '**{project}** is two days behind, because the scanner was on another site. Their architect hears of it today.',
    '**{project}** likes the report, and would like it half as long. The tables move to the back.',
    'Two go to **{project}** this time, one of them for the first time.',
    'The stage lighting at **{project}** goes to somebody who knows about lamps.',
    'The invoice for **{project}** is open because of a new accountant. Nobody sends a reminder.',
    'The travel bookings change hands, so that the week has room again.',
    'A small recorder, sent ahead, answered half of the questions at **{project}**. It becomes the first line of the checklist.',
  ],
  review: [
    'In {room} front and last row part company at **{hertz} Hz**. A glass door is behind it; both states are measured.',
    'A refrigerator hums at {hertz} Hz in {room}. The good run is the one between two of its naps.',
    '{room} is perfect on paper and dull to the ear. Every third panel is turned around.',
    'The small loudspeaker rattles at {hertz} Hz when it lies on its side. Two results are marked.',
    'The model of {room} has the carpet from the catalogue. A piece of the real one is measured.',
    'The report says how many words people miss in {room}, with the index in brackets.',
  ],
}
