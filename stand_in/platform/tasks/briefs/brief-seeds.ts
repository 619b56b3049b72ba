/*
 * Supplies the briefs that places start with, keyed by the name of the place, as steps rather than
 * finished texts. brief-store.ts replays the steps in order: each one appends to the text so far
 * and becomes a revision, so the last step gives the current text. A person's step becomes an
 * edit, and one built by found() becomes the agent's revision, whose words are later looked up in
 * the text to place a mark.
 */
import { mentionMarkdown } from '../../../../src/bridge/markdown/mention-links'
import { PEOPLE, type Person } from '../../company/people'

/** What an agent is sure of, and why. */
export type Finding = {
  /**
   * Must stand word for word in the brief, because a mark's range starts where indexOf finds it. A
   * person's save that no longer contains these exact words drops the finding.
   */
  readonly text: string
  readonly confidence: number
  readonly sourceRefs: readonly { readonly type: string; readonly value: string }[]
}

/** Each step adds to the end of the text and makes a revision. A finding is the agent's, and is marked. */
type Step = { readonly by: Person; readonly adds: string } | { readonly before: string; readonly finding: Finding }
/**
 * Without a title, as for Harbour Hall, the brief's title is null. A revision's id comes from the
 * place's id and the step's index, so a step inserted in the middle shifts the ids of those after
 * it.
 */
export type BriefSeed = { readonly title?: string; readonly steps: readonly Step[] }

/**
 * Signs the agent's revisions, and the agent's id in a mark is derived from it, so a new name also
 * means a new id.
 */
export const BRIEF_AGENT_NAME = 'Brief manager'

const { maren, noor, idris, priya, daniel } = PEOPLE
const person = ({ id, name }: Person) => mentionMarkdown(id, name)

/**
 * Keeps the separator out of the finding, so a list dash joins the text but the mark covers only
 * the words after it. Each key of the sources becomes one reference: a call and a task give two,
 * in that order.
 */
function found(before: string, text: string, confidence: number, sources: Record<string, string>): Step {
  const sourceRefs = Object.entries(sources).map(([type, value]) => ({ type, value }))
  return { before, finding: { text, confidence, sourceRefs } }
}

/** By the name of the place. Every other brief was never edited. */
export const BRIEF_SEEDS: Readonly<Record<string, BriefSeed>> = {
  Projects: {
    title: 'How we run projects',
    steps: [
      { by: noor, adds: 'One folder for each client, and one list for each room that we work on.' },
      {
        by: maren,
        adds: ` A project starts when the fee is agreed: before that it waits in Tenders, with ${person(noor)}.`,
      },
      { by: idris, adds: '\n\n## Before we advise\n\n- Measure the room twice, **empty and in use**.' },
      { by: priya, adds: '\n- Calibrate on the day, and note the serial number in the task.' },
      found('\n- ', 'Ask for the ventilation schedule first: two surveys were repeated because fans were off.', 0.86, {
        call: 'Larkfield night survey debrief',
        task: 'Repeat the background measurement',
      }),
      {
        by: noor,
        adds: '\n\n## Reports\n\nA report leads with what to build, and keeps the figures for the appendix.',
      },
      { by: maren, adds: ` ${person(idris)} reads every one before it leaves the studio.` },
      found(' ', 'Clients decide faster when they can hear the room before and after.', 0.72, {
        call: 'Harbour Hall design review',
      }),
      { by: priya, adds: '\n\n## What we have learned\n\nSite visits take a day longer than we plan.' },
      found('\n\n', 'Schools can only be measured in their holidays, so those dates are fixed first.', 0.93, {
        document: 'Field guide to room surveys',
        task: 'Book the classrooms',
      }),
      { by: idris, adds: '\n\n> When a measurement surprises you, suspect the cable before the room.' },
      { by: noor, adds: '\n\nWhen a project ends, its lead writes here what the next one should know.' },
    ],
  },
  Studio: {
    title: 'Running the studio',
    steps: [
      { by: noor, adds: 'Everything that keeps us working and that no client pays for: instruments, rooms, money.' },
      { by: daniel, adds: '\n\n## Instruments\n\nWhoever takes one out books it here, and brings it back charged.' },
      found('\n\n', 'Calibration at the lab takes three weeks in spring.', 0.8, { task: 'Send the meters away' }),
    ],
  },
  Handbook: {
    title: 'What the handbook is for',
    steps: [
      { by: noor, adds: 'What a new colleague needs in their first week, in the order they will need it.' },
      { by: noor, adds: `\n\nEverybody can read it. If something is out of date, tell ${person(noor)}.` },
    ],
  },
  'Harbour Hall': {
    steps: [
      {
        by: noor,
        adds: 'A concert hall of 1,400 seats in Bergen. Beyond row ten, the balcony throws the sound back late.',
      },
    ],
  },
  'Main hall': {
    title: 'The main hall’s echo',
    steps: [
      { by: idris, adds: 'Find the late echo under the balcony, and remove it without drying out the hall.' },
      { by: priya, adds: '\n\n## Done when\n\n- No reflection after 80 ms stands out in any seat.' },
      {
        by: idris,
        adds: '\n- Reverberation stays at **1.9 s** with a full house.\n\nThe client listens on the last day.',
      },
    ],
  },
}
