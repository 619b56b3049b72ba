/*
 * Runs random sequences of typing, saving, network trouble and restarts against the real kept-text
 * store, saves and document door, and looks for lost, wrongly overwritten or misdirected texts.
 * One seed decides a whole history, so a failure can be replayed. The world holds a fake server, a
 * disk, a queue of unanswered requests and one editor, and its actions change them. After each
 * action the pending promises settle, and then the rules are checked; further rules are checked
 * whenever the server handles a save.
 */
import { expect, test } from 'vitest'
import { FIRST_SEED } from '../../../../tests/first-seed'
import type { KeptBrief } from '../../../bridge/tasks/kept-brief'
import type { StartTimer } from '../../../bridge/time/start-timer'
import { type WebAnswer, webJson } from '../../../bridge/web-answer'
import { createKeptSaves } from './create-kept-saves'
import { createKeptTextStore } from './create-kept-text-store'
import { createDocumentDoor } from './save-doors'

const HISTORIES = 2_000
const STEPS = 60
/** Histories that once lost a text. */
const REGRESSION_SEEDS = [793_369_513, 164_563_992]
const PLACE = { kind: 'document', placeId: 'd1' } as const
const SLUG = 'notes'

/**
 * Derived from the door's own parameter, so the fake server takes the same requests that the real
 * door sends.
 */
type Request = Parameters<Parameters<typeof createDocumentDoor>[0]>[0]
/**
 * `saved` and `version` are what the editor believes the server has. `opening` is the base to fall
 * back on once `generation` is out of date, and `stopped` means that a conflict halted its saves.
 */
type Editor = { content: string; saved: string; version: string; opening: string; generation: number; stopped: boolean }

test('no history loses a text, overwrites a colleague unasked, or hands a text to somebody else', async () => {
  // With the two fixed seeds that makes 2,002 histories of up to 60 steps, hence the long timeout.
  for (const seed of [...REGRESSION_SEEDS, ...Array.from({ length: HISTORIES }, (_, at) => FIRST_SEED + at)]) {
    const { steps, problems } = await runHistory(seed)
    expect(problems, `seed ${seed}: ${steps.join(', ')}`).toEqual([])
  }
}, 120_000)

async function runHistory(seed: number) {
  let state = seed
  const pick = (count: number) => {
    // The unsigned shift keeps the state from 0 to 2 ** 32 - 1, so the result stays below `count`:
    // a state of 2 ** 31 with a count of 6 gives 3. A count of 0 gives 0.
    state = (Math.imul(state, 1_664_525) + 1_013_904_223) >>> 0
    return Math.floor((state / 2 ** 32) * count)
  }
  const world = createWorld(pick)
  const { type, save, deliver, open, ...rare } = world.actions
  // Repeats are weights: of 20 entries, typing has 3, delivery 4, and each rare action 1.
  const actions = [type, type, type, save, save, deliver, deliver, deliver, deliver, open, open, ...Object.values(rare)]
  const steps: string[] = []
  // Stops at the first problem, so the last step listed is the one that revealed it.
  while (steps.length < STEPS && world.problems.length === 0) {
    const action = actions[pick(actions.length)] ?? type
    steps.push(action.name)
    action()
    for (let turn = 0; turn < 30; turn++) await null // Lets every chain of promises run out.
    world.check()
  }
  return { steps, problems: world.problems }
}

/** One document on a server, main's file, and a window that two people take turns at. */
function createWorld(pick: (count: number) => number) {
  const problems: string[] = []
  const server = { content: 'start', version: 1, writer: 'colleague', wasChosen: false }
  const everStored = new Set(['start'])
  const disk = new Map<string, KeptBrief>()
  /** Each text with the one that it was typed on. */
  const typedOn = new Map<string, string>()
  // Keys are the person and the text together, such as "ann ann 7".
  const typedBy = new Set<string>()
  /** The last text of each visit to the editor, until the server has it or its author deletes it. */
  const owed = new Map<string, string>()
  /** The texts for which "Keep mine" was pressed. */
  const chosen = new Set<string>()
  const timers = new Set<() => void>()
  let network: { readonly request: Request; readonly from: string; readonly reply: (answer: WebAnswer) => void }[] = []
  let person = 'ann'
  let editor: Editor | null = null
  // Numbers typed texts, colleague edits and copies alike, so no two new texts are equal and a
  // text alone can serve as a key.
  let made = 0
  let { store, saves } = startWindow()

  function startWindow() {
    // The delay is ignored: a timer runs only when the `wait` action fires it, or never if it is
    // cancelled or the window restarts first.
    const startTimer: StartTimer = (_ms, run) => {
      timers.add(run)
      return () => void timers.delete(run)
    }
    const started = createKeptTextStore({
      startTimer,
      now: () => 0,
      newId: () => `copy ${++made}`,
      keptBriefs: async () => [disk.get(person) ?? []].flat(),
      async keepBrief({ userId, brief }) {
        disk.set(userId, brief)
        return { onDisk: true }
      },
    })
    started.subscribe(() => {
      const { ownSaved, confirmed, pausedSince } = started.keptBrief(PLACE)
      if (!editor?.stopped || ownSaved === null || pausedSince !== null) return
      // "Keep mine" was saved, and the editor goes on from there.
      Object.assign(editor, { stopped: false, saved: ownSaved, version: confirmed?.lastEditedAt })
    })
    void started.startKeptBriefs(person)
    return { store: started, saves: createKeptSaves({ store: started, door: createDocumentDoor(send), startTimer }) }
  }

  function send(request: Request) {
    // The promise stays open until `deliver` replies. The sender is recorded now, because the
    // other person may have taken over by then.
    return new Promise<WebAnswer>((reply) => network.push({ request, from: person, reply }))
  }

  function serve(request: Request, from: string): WebAnswer {
    if (request.method === 'PATCH') {
      const content = String(request.save.contentMarkdown)
      if (!typedBy.has(`${from} ${content}`)) problems.push(`${from} sent "${content}"`)
      if (request.save.expectedUpdatedAt !== `${server.version}`) return webJson(409, { error: 'version_conflict' })
      const wasChosen = chosen.has(content)
      // Replacing a colleague's text is allowed only if the person chose it, or if the new text
      // was typed on top of that one.
      if (server.writer !== from && !wasChosen && !buildsOn(content, server.content)) {
        problems.push(`"${content}" overwrote "${server.content}"`)
      }
      write(content, from, wasChosen)
    }
    return webJson(200, { document: { id: 'd1', contentMarkdown: server.content, updatedAt: `${server.version}` } })
  }

  function write(content: string, writer: string, wasChosen = false) {
    Object.assign(server, { content, writer, wasChosen, version: server.version + 1 })
    everStored.add(content)
  }

  // Follows the chain of typing back: "ann 3" typed on "ann 2" typed on "start" builds on all
  // three. It ends because each new text points to an older one.
  const buildsOn = (text: string | undefined, base: string): boolean =>
    text !== undefined && (text === base || buildsOn(typedOn.get(text), base))
  const textsOf = (record?: KeptBrief) => [record?.text ?? [], record?.aside ?? []].flat().map(({ content }) => content)

  function enter(shown: Editor, content: string) {
    // A text that is typed over is no longer owed if the store held it as the current text or the
    // server once stored it. Otherwise it stays owed, and `check` goes on looking for it.
    if (store.keptBrief(PLACE).text?.content === shown.content || everStored.has(shown.content))
      owed.delete(shown.content)
    owed.set(content, person)
    typedBy.add(`${person} ${content}`)
    shown.content = content
    const { generation, confirmed } = store.keptBrief(PLACE)
    const base = generation === shown.generation ? confirmed?.contentMarkdown : undefined
    store.noteBriefText(PLACE, content, base ?? shown.opening, false)
  }

  function close() {
    editor = null
    store.closeKeptBrief(PLACE)
    void saves.flush(PLACE)
  }

  function wait() {
    // Works on a copy, so timers started by these runs wait for the next turn. The `delete` skips
    // one that an earlier run has cancelled.
    for (const run of [...timers]) if (timers.delete(run)) run()
  }

  /** One of the versions that a notice offers. */
  function offered() {
    const { text, aside } = store.keptBrief(PLACE)
    // A null id stands for the current text, and asides have ids of their own. With no versions
    // the index is 0, which gives undefined.
    const versions = [...(text?.why === 'conflict' ? [{ id: null, content: text.content }] : []), ...aside]
    return editor ? versions[pick(versions.length)] : undefined
  }

  const actions = {
    close,
    wait,
    open() {
      if (editor || network.length > 0) return // A read waits for the saves.
      const [saved, version] = [server.content, `${server.version}`]
      const opened = { ...PLACE, slug: SLUG, title: '', contentMarkdown: saved, lastEditedAt: version }
      // A restored text differs from `saved`, so the `save` action can send it without further
      // typing.
      const content = store.openKeptBrief(opened, '') ?? saved
      editor = {
        content,
        saved,
        version,
        opening: saved,
        generation: store.keptBrief(PLACE).generation,
        stopped: false,
      }
    },
    type() {
      if (!editor) return
      const content = `${person} ${++made}`
      typedOn.set(content, editor.content)
      enter(editor, content)
    },
    undo() {
      if (editor && editor.content !== editor.saved) enter(editor, editor.saved)
    },
    save() {
      const shown = editor
      if (!shown || shown.stopped || shown.content === shown.saved) return
      // Copied before the request, since more may be typed before the answer comes; only the sent
      // text then counts as saved.
      const { content, version } = shown
      const save = { contentMarkdown: content, expectedUpdatedAt: version }
      void saves
        .save(PLACE, content, () => send({ method: 'PATCH', slug: SLUG, documentId: 'd1', save }))
        .then((answer) => {
          if (answer.kind !== 'answer') return
          if (answer.status === 409) shown.stopped = true
          if (answer.status !== 200) return
          Object.assign(shown, { saved: content, version: JSON.parse(answer.body ?? '').document.updatedAt })
        })
    },
    deliver() {
      const next = network.shift()
      // 0 loses the request before the server sees it. 1 lets the server handle it but hides the
      // result behind a 502, so a text can be stored while the window believes it failed. 2 to 5
      // deliver the true answer.
      const fate = pick(6)
      if (!next || fate === 0) return next?.reply({ kind: 'unreachable' })
      const answer = serve(next.request, next.from)
      next.reply(fate === 1 ? webJson(502, null) : answer)
    },
    colleagueEdits: () => write(`colleague ${++made}`, 'colleague'),
    retry() {
      void saves.flush(PLACE, true)
    },
    keepMine() {
      const mine = offered()
      if (!mine) return
      // Marked before the save starts, so that the server already knows the choice when the
      // request arrives.
      chosen.add(mine.content)
      void saves.keepMine(PLACE, mine.content, mine.id)
    },
    deleteMine() {
      const mine = offered()
      if (!mine) return
      owed.delete(mine.content)
      if (mine.id === null) store.dropBriefText(PLACE)
      else store.dropBriefAside(PLACE, mine.id)
    },
    /** A crash, once the last keystroke has had its moment to reach main. */
    restart() {
      store.stopKeptBriefs()
      timers.clear()
      // Each unanswered request has an even chance of having reached the server, but its reply is
      // lost with the old window. The disk is left as it was.
      for (const { request, from } of network) if (pick(2) === 0) serve(request, from)
      network = []
      editor = null
      ;({ store, saves } = startWindow())
    },
    changePerson() {
      close()
      store.stopKeptBriefs()
      saves.reset()
      person = person === 'ann' ? 'ben' : 'ann'
      void store.startKeptBriefs(person)
    },
  }

  function check() {
    const shown = textsOf(store.keptBrief(PLACE))
    for (const [owner, texts] of [
      [person, shown] as const,
      ...[...disk].map(([id, kept]) => [id, textsOf(kept)] as const),
    ]) {
      // Covers the open window and every record on disk, so a text of ann's in ben's record is
      // reported.
      for (const text of texts) if (!typedBy.has(`${owner} ${text}`)) problems.push(`${owner} got "${text}"`)
    }
    for (const [text, author] of owed) {
      // A text that the server once had may give way to another writer or to a deliberate "Keep
      // mine".
      const wasReplaced = everStored.has(text) && (server.writer !== author || server.wasChosen)
      const isKept = (author === person ? shown : textsOf(disk.get(author))).includes(text)
      // Being on the server settles a text only when no request is left that could still change
      // it.
      if (wasReplaced || (server.content === text && network.length === 0)) owed.delete(text)
      else if (!isKept && server.content !== text) problems.push(`"${text}" is lost`)
    }
  }

  return { actions, check, problems }
}
