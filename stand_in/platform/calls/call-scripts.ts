/** What is said in a call, who says it and what the agents make of it. `{client}` stands for the client's name. */
export type Script = 'client' | 'planning' | 'review'
/**
 * The speaker is a number within the script, not a person. The scripts below use 0 and 1, and the
 * client script also 2, who talks for the client's side.
 */
export type Line = readonly [speaker: number, text: string]

/**
 * One thing that the agents took from the talk. The order of findings in a list matters, since
 * `contentOf` keeps them from the front.
 */
export type Found = {
  readonly text: string
  /**
   * Index into the script's `lines`, from 0. The cloth samples have 17, the line that begins with
   * "They take any cloth". `spokenLineOf` looks a line up by such an index, so that it is found
   * even when other talk came in between.
   */
  readonly line: number
  /**
   * A speaker number, as in `Line`. Each to-do below has one; the decisions, blockers and
   * questions have none.
   */
  readonly owner?: number
  /**
   * Zero is a real value: the conservatory's new date is offered with 0 days to go. Check for
   * undefined, not for a falsy value, to tell "no due date" apart.
   */
  readonly dueInDays?: number
  /**
   * To-dos and decisions wait for approval, unless they were only "raised". An approval is "held" for want of a task
   * list, or was given and "failed".
   */
  readonly staging?: 'raised' | 'held' | 'failed'
}
/**
 * All four lists must be there. A kind without findings is an empty list, like the questions of
 * the planning script.
 */
export type Findings = Readonly<Record<'todos' | 'decisions' | 'blockers' | 'questions', readonly Found[]>>

export type ScriptContent = Findings & {
  /**
   * Findings and `turn` point into this list by position. A line put in at index 10 moves all
   * later ones, so each `line` from 10 on, and a `turn` beyond it, must grow by one as well.
   */
  readonly lines: readonly Line[]
  /** The line before which a longer call talks about other things, too. */
  readonly turn: number
  /**
   * Markdown. Only the client script's summary holds the `{client}` placeholder. `contentOf`
   * leaves the summary whole, so it may speak of things whose findings were cut from the lists.
   */
  readonly summary: string
}

/**
 * The few fields of a recorded call that decide its content. The id also serves as the source of
 * chance, so a call keeps its findings from one request to the next.
 */
type ScriptedCall = { readonly id: string; readonly script: Script; readonly hasEveryFinding?: boolean }

/** What one call was about. The same talk doesn't lead to the same findings every week. */
export function contentOf({ id, script, hasEveryFinding }: ScriptedCall): ScriptContent {
  const content = SCRIPTS[script]
  // Hands out the shared script object itself, not a copy; the readonly types keep callers from
  // changing it for other calls.
  if (hasEveryFinding) return content
  // Reads four hex digits of the id and keeps that many findings from the front, modulo the length
  // plus one, so that "none" and "all" are both possible. With two decisions, the digits 0010 are
  // 16, and 16 % 3 keeps the first one. An empty list gives % 1, which is 0, and stays empty.
  const some = (found: readonly Found[], from: number) =>
    found.slice(0, Number.parseInt(id.slice(from, from + 4), 16) % (found.length + 1))
  // Each kind reads its own part of the id, so the lengths of the lists vary independently. The
  // offsets 0, 4, 9 and 24 suit an id in UUID form, whose hyphens stand at 8, 13, 18 and 23. A
  // hyphen among the four characters would end the number early or be read as a minus sign. Lines,
  // turn and summary pass through unchanged.
  return {
    ...content,
    todos: some(content.todos, 0),
    decisions: some(content.decisions, 4),
    blockers: some(content.blockers, 9),
    questions: some(content.questions, 24),
  }
}

/**
 * The type demands an entry for every `Script`. Within an entry, `turn` marks where the subject
 * changes: 16 in the client script is the line about the architect's worry. Rare states come late
 * in the client's to-dos: "held" is sixth and "failed" seventh, so a cut list shows the failed one
 * only if all seven are kept. A call with `hasEveryFinding` shows them for certain.
 */
export const SCRIPTS: Readonly<Record<Script, ScriptContent>> = {
  client: {
    lines: [
      [0, 'Good morning, everybody. Can you hear us well?'],
      [2, 'Very well. Better than in our own hall, to be honest.'],
      [0, 'That is what we would like to change. We finished the measurements on Thursday.'],
      [1, 'The short version: the room carries speech nicely up to row ten, and then it falls apart.'],
      [2, 'So it is the balcony?'],
      [1, 'It is the edge of the balcony. It throws the sound back a little too late, and you hear it as an echo.'],
      [2, 'We had a conductor in tears over that echo.'],
      [0, 'We can take it away with something you would hardly see. About forty square metres of panels.'],
      [2, 'What would that cost, roughly?'],
      [0, 'Between eighteen and twenty-four thousand, with the fitting.'],
      [1, 'We would rather show you in the model before you decide. You can listen to both versions on headphones.'],
      [2, 'I would love that. Could the board listen too?'],
      [0, 'Of course. We will send a link that works in any browser.'],
      [1, 'One question from us: may we come in once more, when the hall is empty in the evening?'],
      [2, 'Wednesdays are free after nine. The caretaker will let you in.'],
      [0, 'Then Wednesday it is. We bring the small loudspeaker and leave no marks on the floor.'],
      [2, 'Our architect is worried about the colour of the panels.'],
      [1, 'They take any cloth that lets air through. We will bring samples in four colours.'],
      [2, 'Good. She will want the darkest one.'],
      [0, 'Let us agree on this: you hear the model next week, and the board decides on the panels after that.'],
      [2, 'Agreed. And the canopy over the stage waits until autumn.'],
      [0, 'That is wise. One change at a time, or nobody knows what helped.'],
      [2, 'Thank you. This was the first call about the echo that made me laugh.'],
    ],
    turn: 16,
    summary: `**{client} hears well up to row ten.** Beyond it, the edge of the balcony throws the sound back late, and the audience hears an echo.

### What we proposed
- About 40 m² of panels along the balcony, €18,000 to €24,000 with the fitting
- A model to listen to first, in both versions, for the whole board
- One more visit, when the hall is empty

### What matters to them
The architect cares about the colour. The canopy over the stage waits until autumn.`,
    todos: [
      { text: 'Send the board a link to listen to both versions of the model', line: 12, owner: 0, dueInDays: 5 },
      { text: 'Measure once more on Wednesday after nine in the evening', line: 15, owner: 1, dueInDays: 2 },
      { text: 'Bring cloth samples in four colours', line: 17, owner: 1, dueInDays: 2 },
      { text: 'Write up the price of the panels, with the fitting', line: 9, owner: 0, staging: 'raised' },
      { text: 'Tell the caretaker about the evening visit', line: 14, owner: 2, dueInDays: 1, staging: 'raised' },
      { text: 'Show the architect the darkest cloth', line: 18, owner: 2, dueInDays: 9, staging: 'held' },
      { text: 'Book the small loudspeaker for Wednesday', line: 15, owner: 0, dueInDays: 1, staging: 'failed' },
    ],
    decisions: [
      { text: 'The board decides on the panels after it has heard the model', line: 19 },
      { text: 'The canopy over the stage waits until autumn', line: 20 },
    ],
    blockers: [
      { text: 'The architect is worried about the colour of the panels', line: 16 },
      { text: 'The hall is only empty on Wednesdays after nine', line: 14 },
    ],
    questions: [{ text: 'Can the whole board listen to the model?', line: 11 }],
  },
  planning: {
    lines: [
      [0, 'Shall we start? Three things today: who is where, what is late, and the holidays.'],
      [1, 'I am on site on Tuesday and Wednesday, and at my desk for the rest.'],
      [0, 'Good. Which report is the one that worries you?'],
      [1, 'The hospital. They changed two wall types, and our noise map is from before that.'],
      [0, 'How long would a new map take?'],
      [1, 'A day and a half, if nobody calls me.'],
      [0, 'Then nobody calls you on Thursday. I will tell the others.'],
      [1, 'Thank you. I will put a sign on my door, too.'],
      [0, 'The second thing: the conservatory wants to move their date forward by a week.'],
      [1, 'We can do that if we take the small team and skip the rehearsal room.'],
      [0, 'I would rather keep the rehearsal room and move the date by three days.'],
      [1, 'That works as well. I will write to them this afternoon.'],
      [0, 'And please, everybody: enter your holidays before Friday.'],
      [1, 'Mine are in. Two weeks without a single decibel.'],
      [0, 'Lovely. That was all. See you at lunch.'],
    ],
    turn: 12,
    summary: `**The hospital’s noise map is behind the plans.** Two wall types changed after it was made; a new one takes a day and a half.

- Thursday stays free of calls for it
- The conservatory can have its date three days earlier, with the rehearsal room
- Holidays are due by Friday`,
    todos: [
      { text: 'Draw the hospital’s noise map anew, with the changed walls', line: 5, owner: 1, dueInDays: 3 },
      { text: 'Offer the conservatory a date three days earlier', line: 11, owner: 1, dueInDays: 0 },
      { text: 'Tell everybody to make no calls on Thursday', line: 6, owner: 0, dueInDays: 1, staging: 'raised' },
    ],
    decisions: [{ text: 'The rehearsal room stays in the plan', line: 10 }],
    blockers: [{ text: 'The hospital changed two wall types after the noise map was made', line: 3 }],
    questions: [],
  },
  review: {
    lines: [
      [0, 'I have put the curves of last week side by side. Look at the third one.'],
      [1, 'That dip at two hundred hertz was not there in spring.'],
      [0, 'Exactly. Either the room changed, or the microphone did.'],
      [1, 'The microphone came back from calibration on Monday. I would trust it.'],
      [0, 'Then it is the new seats. They drink the low notes.'],
      [1, 'Can we prove it without taking the seats out again?'],
      [0, 'We measure one row with blankets on it. If the dip grows, it is the seats.'],
      [1, 'I like that. Twenty minutes of work and a pile of blankets.'],
      [0, 'Let us do it on the next visit, and keep the old curve in the report until then.'],
      [1, 'With a footnote, please. I don’t want to explain it twice.'],
      [0, 'That was the last curve. Thank you, and please write down which microphones you took.'],
      [1, 'Mine are written down. See you all at lunch.'],
    ],
    turn: 10,
    summary: `A dip at **200 Hz** appeared since spring. The microphone is freshly calibrated, so the new seats are the likely cause.

A row covered with blankets will show it on the next visit. Until then the report keeps the old curve, with a footnote.`,
    todos: [
      { text: 'Measure one row with blankets on the next visit', line: 6, owner: 0, dueInDays: 6 },
      { text: 'Add a footnote to the old curve in the report', line: 9, owner: 1, dueInDays: 1, staging: 'raised' },
    ],
    decisions: [{ text: 'The report keeps the old curve until the next visit', line: 8, staging: 'raised' }],
    blockers: [],
    questions: [{ text: 'Are the new seats behind the dip at 200 Hz?', line: 5 }],
  },
}
