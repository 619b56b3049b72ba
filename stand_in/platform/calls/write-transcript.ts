import { ACT_NOTES } from './act-notes'
import { ACTS, SUBJECTS } from './call-acts'
import { SCRIPTS } from './call-scripts'
import { type RecordedCall, seededRandom } from './create-call-history'

const WORD_MS = 400
const LINE_GAP_MS = 900
/** Shares no divisor with the number of acts, so that all of them come before one comes again. */
const STRIDE = 5
/** More would be repetitive, so a longer call stretches its lines instead. */
const MAX_ACTS = 24

type Said = { readonly speaker: string; readonly text: string; readonly scriptLine: number | null }
export type SpokenLine = Said & { readonly startMs: number }

/** What was said in a call that has ended: its script, with as many acts in it as fill the time. */
export function transcriptOf(call: RecordedCall, atLeast = 0): SpokenLine[] {
  const { lines, turn } = SCRIPTS[call.script]
  const speakers = speakersOf(call)
  const script = lines.map(([who, text], scriptLine) => ({
    speaker: speakers[who % speakers.length] ?? call.recorder.name,
    text: text.replaceAll('{client}', call.client?.name ?? 'The client'),
    scriptLine,
  }))
  const said: Said[] = script.slice(0, turn)
  let leftMs = call.durationMs - lengthOf(script)
  for (let act = 0; (leftMs > 0 && act < MAX_ACTS) || said.length + lines.length - turn < atLeast; act += 1) {
    const next = playAct(call, act)
    said.push(...next)
    leftMs -= lengthOf(next)
  }
  said.push(...script.slice(turn))

  const pace = call.durationMs / lengthOf(said)
  let startMs = 0
  return said.map((line) => {
    const spoken = { ...line, startMs: Math.round(startMs) }
    startMs += lengthOf([line]) * pace
    return spoken
  })
}

/** In the order that scripts count them. */
export function speakersOf({ team, guests }: RecordedCall): string[] {
  return [...team.map(({ name }) => name).slice(0, 2), ...guests]
}

/** One act, led by the same person as the call. In each, another colleague has something to say. */
function playAct(call: RecordedCall, number: number): Said[] {
  const { team, guests, recorder } = call
  const [lead = recorder, ...colleagues] = team
  const cast = [lead.name, (colleagues[number % colleagues.length] ?? lead).name, ...guests]
  const acts = call.script === 'review' ? [...ACTS.review, ...ACTS.planning] : ACTS[call.script]
  return atTurn(call, number, acts).map(([who, text]) => ({
    speaker: cast[who] ?? lead.name,
    text: fillIn(call, number, text),
    scriptLine: null,
  }))
}

/** What the first acts of a call were about, a sentence each. */
export function notesOn(call: RecordedCall, acts: number): string[] {
  const notes = call.script === 'review' ? [...ACT_NOTES.review, ...ACT_NOTES.planning] : ACT_NOTES[call.script]
  return Array.from({ length: acts }, (_, number) => {
    const note = fillIn(call, number, atTurn(call, number, notes))
    return note.replace(/[a-z]/i, (first) => first.toUpperCase()) // It may stand in bold.
  })
}

function atTurn<Act>({ id }: RecordedCall, number: number, acts: readonly Act[]): Act {
  return acts[(seededRandom(id)(acts.length) + number * STRIDE) % acts.length] as Act // The index is in range.
}

function fillIn({ id }: RecordedCall, number: number, text: string): string {
  const random = seededRandom(id)
  return Object.entries(SUBJECTS).reduce((filled, [slot, choices]) => {
    const subject = choices[(random(choices.length) + number) % choices.length] ?? ''
    return filled.replaceAll(`{${slot}}`, subject)
  }, text)
}

function lengthOf(lines: readonly Said[]): number {
  return lines.reduce((sum, { text }) => sum + text.split(' ').length * WORD_MS + LINE_GAP_MS, 0)
}
