/*
 * Holds the fixed material of the simulated engine: call titles, waits, the script of the talk and
 * the pretend sound devices, along with a list of workspaces. The engine reads the script by index
 * and takes its pace from `TIMING`, and the engine's test computes its expectations from both.
 */
import type { Workspace } from '../../../bridge/account/workspace-choice'
import type { RaisedItem } from '../../../bridge/recorder/live-call'
import type { AudioDevice } from './recording-engine'

/** The first is recorded without asking; the second is generic, so its call is offered. */
export const SIMULATED_CALL_TITLES = { scheduled: 'Harbour Hall: reflector review', unscheduled: 'Instant meeting' }

/**
 * The waits count from different moments. Title and call length run from the detection of the
 * call; notice and picture run from the start of the recording, so a lost picture is gone from
 * second 6 to second 16. `betweenLinesMs` follows a line's last word: a line of seven words takes
 * 1,200 ms, and the next begins 700 ms later.
 */
export const TIMING = {
  untilCallStartsMs: 30_000,
  untilTitleShowsMs: 1_500,
  callLengthMs: 10 * 60_000,
  untilRecordingStartsMs: 400,
  untilNoticeSentMs: 1_000,
  untilPictureLostMs: 6_000,
  untilPictureBackMs: 16_000,
  untilRecordingStopsMs: 300,
  perWordMs: 200,
  betweenLinesMs: 700,
}

/**
 * `id` and `at` are left out because the engine adds them when the item is raised, from the line's
 * index and the seconds passed.
 */
type ScriptLine = { readonly speaker: string; readonly text: string; readonly raises?: Omit<RaisedItem, 'id' | 'at'> }

const SUNNIVA = 'Sunniva Lie'
const MAREN = 'Maren Solberg'
const IDRIS = 'Idris Okonjo'

/**
 * Spoken from top to bottom. Texts are split at single spaces, so a double space would cost an
 * extra step with an empty word. What a line `raises` is sent right after its last word. The
 * engine's test waits 120 seconds for the whole script, which a longer one must still fit.
 */
export const SCRIPT: readonly ScriptLine[] = [
  { speaker: MAREN, text: 'Good morning, Sunniva. How was the rehearsal?' },
  {
    speaker: SUNNIVA,
    text: "Better, but the cellos still can't hear the woodwinds.",
    raises: { kind: 'risk', title: "The cellos can't hear the woodwinds", detail: 'Reported after the rehearsal.' },
  },
  { speaker: IDRIS, text: 'That fits what we measured. The second row of reflectors hangs too high.' },
  { speaker: SUNNIVA, text: 'Can it come down without getting in the way of the lights?' },
  {
    speaker: IDRIS,
    text: "By sixty centimetres, yes. Let's lower it that far and listen again.",
    raises: { kind: 'decision', title: 'Lower the second row of reflectors by 60 cm' },
  },
  {
    speaker: MAREN,
    text: "I'll send your riggers the new drawing by Friday.",
    raises: { kind: 'action', title: 'Send the new drawing to the riggers', detail: 'Maren, by Friday.' },
  },
  { speaker: SUNNIVA, text: 'Good. The hall is empty on the ninth and the tenth, so they could do it then.' },
  { speaker: IDRIS, text: "I'd like to measure once more afterwards, with the orchestra on stage if we can." },
  {
    speaker: SUNNIVA,
    text: "I'll have to ask whether they can spare half an hour. Would a chamber group do?",
    raises: { kind: 'question', title: 'Is a chamber group enough for the measurement?' },
  },
  { speaker: IDRIS, text: 'It would tell us something, but a full stage absorbs much more.' },
  { speaker: MAREN, text: 'And the flutter under the balcony? Did anybody mention it this time?' },
  { speaker: SUNNIVA, text: 'Not a word since the panels went up. Even our critic has gone quiet about it.' },
  {
    speaker: MAREN,
    text: "Then we'll close that point, and talk again once the reflectors have moved.",
    raises: { kind: 'decision', title: 'The flutter under the balcony is resolved' },
  },
  { speaker: SUNNIVA, text: 'Thank you both. Speak soon.' },
]

export const WORKSPACES: readonly Workspace[] = [
  { id: 'simulated-studio', name: 'Simulated studio' },
  { id: 'simulated-school', name: 'Simulated school' },
]

/**
 * The engine looks a device up by id and direction together.
 */
export const PRETEND_DEVICES: readonly AudioDevice[] = [
  { id: 'built-in-microphone', name: 'Built-in microphone', direction: 'input' },
  { id: 'headset-microphone', name: 'Headset microphone', direction: 'input' },
  { id: 'built-in-speakers', name: 'Built-in speakers', direction: 'output' },
  { id: 'headset-earphones', name: 'Headset earphones', direction: 'output' },
]

/**
 * These ids must match entries in `PRETEND_DEVICES`. They are plain strings, so a mistyped one
 * still compiles and its device merely stays listed when the headset is "unplugged". Without these
 * two, one input and one output remain.
 */
export const PRETEND_HEADSET: readonly string[] = ['headset-microphone', 'headset-earphones']
