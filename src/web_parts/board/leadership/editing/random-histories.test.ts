/*
 * Plays seeded random histories in which two leaders edit the same month through the store, the
 * saves and the conflict choices, against one shared server object. Requests, replies and reads
 * wait in queues of each leader, and a randomly picked action lets the oldest through, so that
 * messages overtake each other or get lost. While a history runs, each write is checked against
 * what its leader had seen. At the end, the queues are drained until both boards rest; then each
 * board must draw what the server holds, and its leader must have had messages enough for the
 * typed values that were never stored.
 */
import { expect, test, vi } from 'vitest'
import { FIRST_SEED } from '../../../../../tests/first-seed'
import { networkFailure } from '../../../../renderer/shared/web/web-response'
import { createSavedBoardServer } from '../gallery/saved-board-server'
import { applyLeadershipOverrides } from '../overrides/apply-overrides'
import {
  type LeadershipOverride,
  type OverrideOperation,
  type OverrideTarget,
  targetIdOf,
} from '../overrides/leadership-override'
import { boardCellMarks } from '../view/cell-marks'
import { createBaseVersions } from './base-versions'
import { boardEditIndex } from './board-edit-index'
import { boardEditor } from './board-editor'
import { createConflictChoices } from './create-conflict-choices'
import { createOverrideSaves } from './create-override-saves'
import { receivedStore, seededStore, shownOverrides } from './override-store'

const HISTORIES = 60
const STEPS = 60
const MONTH = '2026-03'
/**
 * Few enough that the two leaders often meet on the same cell.
 */
const CELLS: readonly OverrideTarget[] = [
  { entity: 'client', key: 'harbour', field: 'retainerPerMonth' },
  { entity: 'client', key: 'alameda', field: 'retainerPerMonth' },
  { entity: 'roster', key: 'account_manager:noor haddad', field: 'accountsPlanned' },
  { entity: 'assumption', key: 'fixedOpex', field: 'value' },
]

test('two leaders end with what the server holds, and no change is lost or overwritten unseen', async () => {
  vi.spyOn(console, 'warn').mockReturnValue() // Every refusal is logged.
  // A history draws its numbers from its seed alone, so the seed in a failure's message draws the
  // same ones again.
  for (let seed = FIRST_SEED; seed < FIRST_SEED + HISTORIES; seed += 1) {
    const { steps, problems } = await runHistory(seed)
    expect(problems, `seed ${seed}: ${steps.join(', ')}`).toEqual([])
  }
}, 120_000)

async function runHistory(seed: number) {
  let state = seed
  // `Math.imul` and `>>> 0` keep the state a whole number from 0 up to 2 ** 32 - 1, so that the
  // quotient stays below 1 and the result below `count`. A state of 2 ** 31 gives 6 for
  // `pick(12)`. Each call moves the state on, so one more draw anywhere changes the rest of the
  // history.
  const pick = (count: number) => {
    state = (Math.imul(state, 1_664_525) + 1_013_904_223) >>> 0
    return Math.floor((state / 2 ** 32) * count)
  }
  const world = createWorld(pick)
  const steps: string[] = []
  for (let step = 0; step < STEPS && world.problems.length === 0; step += 1) {
    const leader = world.leaders[pick(2)]
    const actions = Object.values(leader?.actions ?? {})
    const action = actions[pick(actions.length)]
    if (!leader || !action) continue
    steps.push(`${leader.person} ${action.name}`)
    action()
    await settle()
  }
  if (world.problems.length === 0) await world.finish()
  return { steps, problems: world.problems }
}

/** Lets every chain of promises run out. */
async function settle() {
  // Each `await` gives way to one round of queued promise callbacks. A chain that needs more than
  // 40 rounds would run on into the next step.
  for (let turn = 0; turn < 40; turn += 1) await null
}

function createWorld(pick: (count: number) => number) {
  let clock = Date.parse('2026-03-11T10:00:00Z')
  // Moves on by a second at each call, so that no two stamps of the server or the leaders are
  // equal.
  const now = () => {
    clock += 1000
    return clock
  }
  const server = createSavedBoardServer({ now })
  const problems: string[] = []
  // Compared by value alone. That works because `lastValue` gives every commit, of either leader,
  // a number of its own: 1001, 1002 and so on.
  const everStored = new Set<unknown>()
  let lastValue = 1000

  const inForce = () => server.rowsOf(MONTH).filter(({ cleared }) => !cleared)

  function createLeader(person: string) {
    // Each queue keeps its order, but the three move independently: a read can overtake the reply
    // to a save.
    const replies: (() => void)[] = []
    const requests: (() => void)[] = []
    const reads: (() => void)[] = []
    /** What stood on each cell when this leader acted on it. */
    const saw = new Set<string>()
    /** The values that they gave each cell. They know them, whoever stored them last. */
    const gave = new Set<string>()
    /** The last value that was typed into each cell, until its leader drops it. */
    const owed = new Map<string, { readonly key: string; readonly value: unknown }>()
    let messages = 0
    let editing = server.editingOf(MONTH)
    let store = seededStore(editing)
    // Functions rather than values, because `store` and `editing` are replaced with each change
    // and the saves must find the latest.
    const host = {
      store: () => store,
      editing: () => editing,
      update: (transition: (last: typeof store) => typeof store) => {
        store = transition(store)
      },
    }

    function serve(address: string, body: unknown): Response {
      // Taken before the server answers, to tell afterwards what each row replaced. A cleared row
      // isn't in it, so writing on a reset cell counts as no overwrite.
      const before = new Map(inForce().map((row) => [targetIdOf(row), row]))
      const response = server.answer(person, address, body)
      for (const row of server.rowsOf(MONTH)) {
        const replaced = before.get(targetIdOf(row))
        everStored.add(row.value)
        // Only another person's row that got a new version goes on to the check. If Maren's save
        // takes Noor's version 3 to 4, Maren must have seen version 3.
        if (!replaced || replaced.version === row.version || replaced.updatedBy === person) continue
        const isKnown = row.field === 'accountsPlanned' && gave.has(`${targetIdOf(row)} ${replaced.value}`)
        if (!isKnown && !saw.has(`${targetIdOf(row)} ${replaced.version}`)) {
          problems.push(`${person} overwrote ${replaced.updatedBy}'s ${row.key} ${row.field} without having seen it`)
        }
      }
      return response
    }

    /** The network takes the request to the server, and later the answer back. Either can be lost. */
    const send = (address: string, init?: RequestInit) =>
      new Promise<Response>((resolve, reject) => {
        const body: { readonly operations: readonly OverrideOperation[] } = JSON.parse(String(init?.body))
        for (const operation of body.operations) {
          if (operation.op === 'set') gave.add(`${targetIdOf(operation)} ${operation.value}`)
        }
        requests.push(() => {
          // Of twelve fates, 0 loses the request before the server sees it and 1 refuses it. With
          // 2 the server has answered but the reply is lost, and with 3 a successful reply can't
          // be read. Fates 0 and 2 fail alike, so the sender can't tell whether its change was
          // stored.
          const fate = pick(12)
          if (fate === 0) return reject(networkFailure())
          if (fate === 1) return resolve(Response.json({ error: 'forbidden' }, { status: 403 }))
          const response = serve(address, body)
          replies.push(() => {
            if (fate === 2) reject(networkFailure())
            else resolve(fate === 3 && response.ok ? new Response('<html>') : response)
          })
        })
      })

    function count() {
      messages += 1
    }
    const bases = createBaseVersions(host.store)
    const saves = createOverrideSaves({
      ...{ ...host, send, now },
      edits: () => null,
      showError: count,
      onSave() {},
      onStored() {},
    })
    const choices = createConflictChoices({ ...host, save: saves.save, showInfo: count })

    const shown = () => shownOverrides(store.confirmed, store.pending)
    // Built afresh for each action, since its index and marks describe one state of the store.
    // `saves` and `bases` are made once and carry over from one editor to the next.
    function editor() {
      const { input } = editing.current
      return boardEditor({
        index: boardEditIndex(input, shown()),
        marks: boardCellMarks(applyLeadershipOverrides(input, shown()).marks),
        ...{ ...store, ...saves, ...bases, focusRequest: null },
        resolveConflict: choices.resolveConflict,
        setFocus() {},
      })
    }
    function look(changes: readonly LeadershipOverride[]) {
      for (const change of changes) saw.add(`${targetIdOf(change)} ${change.version}`)
    }
    // Looks at the confirmed changes, not at `shown()`, where a change on its way has a version
    // that was only counted up locally.
    const lookAt = (target: OverrideTarget) =>
      look(store.confirmed.filter((change) => targetIdOf(change) === targetIdOf(target)))

    const anyCell = () => CELLS[pick(CELLS.length)] as OverrideTarget // The list isn't empty.
    function addedRows() {
      const removed = new Set(shown().flatMap(({ key, field }) => (field === 'removed' ? [key] : [])))
      return shown().filter(({ entity, key, field }) => entity === 'client' && field === 'added' && !removed.has(key))
    }
    let typing: OverrideTarget | null = null

    function commit(target: OverrideTarget) {
      lastValue += 1
      const value = lastValue
      // Replaces what was owed for the cell, so that after `editTwice` only the second value
      // counts.
      owed.set(targetIdOf(target), { key: target.key, value })
      const refusal = editor().commit(target, value)
      if (refusal) problems.push(refusal)
    }
    function arrive(queue: (() => void)[]) {
      queue.shift()?.()
    }
    function read() {
      // The server answers now, but the board takes it in later. By then the answer may be older
      // than what the store has learnt from its own saves.
      const answer = server.editingOf(MONTH)
      reads.push(() => {
        editing = answer

        store = receivedStore(store, answer)
      })
    }
    function answerPrompt(choice: 'theirs' | 'mine') {
      const prompt = [...store.conflicts.values()][0]
      if (!prompt) return
      // Either answer settles the matter for the leader, so the typed value is no longer owed.
      for (const operation of prompt.operations) owed.delete(targetIdOf(operation))
      // Has to come before the choice, as `mine` may write over exactly these versions.
      look(prompt.conflicts.flatMap(({ current }) => current ?? []))
      choices.resolveConflict(prompt.cell, choice)
    }

    // A pick finds its action by position, so a new or moved entry changes the history that a seed
    // gives.
    const actions = {
      beginTyping() {
        if (typing) return
        typing = anyCell()
        // Noted when typing begins and not again in `commitTyped`, so a change that arrives in
        // between isn't taken as seen.
        lookAt(typing)
        editor().begin(typing)
      },
      commitTyped() {
        if (typing) commit(typing)
        typing = null
      },
      editTwice() {
        const target = anyCell()
        if (typing && targetIdOf(typing) === targetIdOf(target)) return
        lookAt(target)
        commit(target)
        // No promise gets a turn between the two commits, so the second is made before the first
        // can be answered.
        commit(target)
      },
      resetCell() {
        const target = anyCell()
        lookAt(target)
        owed.delete(targetIdOf(target))
        editor().reset(target)
      },
      addClient: () => editor().addClient(),
      editAdded() {
        const row = addedRows()[0]
        if (!row) return
        const target = { entity: row.entity, key: row.key, field: 'retainerPerMonth' }
        lookAt(target)
        commit(target)
      },
      removeClient() {
        const key = addedRows()[0]?.key ?? 'kiyose'
        look(store.confirmed.filter((change) => change.key === key))
        // A removed client takes along whatever was typed under its key, in any field. Deleting
        // from a `Map` while looping over it is allowed.
        for (const [id, typed] of owed) if (typed.key === key) owed.delete(id)
        editor().removeRow('client', key)
      },
      restoreClient() {
        const { removed } = applyLeadershipOverrides(editing.current.input, shown())
        const row = removed[0]
        if (!row) return
        lookAt({ ...row, field: 'removed' })
        editor().restoreRow(row)
      },
      copyToday() {
        look(store.confirmed)
        for (const target of CELLS) if (target.entity === 'roster') owed.delete(targetIdOf(target))
        editor().copyTodayToPlanned()
      },
      resetClients() {
        look(store.confirmed)
        // Goes by what is shown: a typed value that has already dropped off the board stays owed.
        for (const { entity, key, field } of shown()) {
          if (entity === 'client') owed.delete(targetIdOf({ entity, key, field }))
        }
        editor().resetRows('client')
      },
      keepTheirs: () => answerPrompt('theirs'),
      useMine: () => answerPrompt('mine'),
      read,
      readArrives: () => arrive(reads),
      requestArrives: () => arrive(requests),
      replyArrives: () => arrive(replies),
      // Listed a second time, so that requests and replies are drawn twice as often as reads
      // arrive.
      requestArrivesToo: () => arrive(requests),
      replyArrivesToo: () => arrive(replies),
      questionsClose: () => choices.closeAbandoned(),
    }

    return {
      ...{ person, actions, owed },
      messages: () => messages,
      shown,
      isQuiet: () => store.pending.length === 0 && store.conflicts.size === 0 && reads.length === 0,
      async drain() {
        for (const queue of [requests, replies, reads]) arrive(queue)
        // Lets the arrivals take effect first, so that a question they open can be answered in
        // this same turn.
        await settle()
        choices.closeAbandoned()
        answerPrompt('theirs')
        await settle()
      },
      async readLast() {
        read()
        arrive(reads)
        await settle()
      },
    }
  }

  const leaders = [createLeader('Maren'), createLeader('Noor')]
  return {
    ...{ leaders, problems },
    async finish() {
      // The limit turns boards that would go on for ever into a reported problem. Both drain in
      // each turn, as the save of one can raise a question for the other.
      for (let turn = 0; turn < 400 && !leaders.every((leader) => leader.isQuiet()); turn += 1) {
        for (const leader of leaders) await leader.drain()
      }
      for (const leader of leaders) {
        if (!leader.isQuiet()) problems.push(`${leader.person}'s board never comes to rest`)
        await leader.readLast()
        // Includes the version, so that the right value under a wrong version fails too. Both
        // lists are sorted before they are compared, as their order doesn't matter.
        const held = inForce().map((row) => `${targetIdOf(row)} ${row.version} ${JSON.stringify(row.value)}`)
        const drawn = leader.shown().map((row) => `${targetIdOf(row)} ${row.version} ${JSON.stringify(row.value)}`)
        if (held.sort().join() !== drawn.sort().join()) problems.push(`${leader.person} sees ${drawn}, not ${held}`)
        // One message tells of a new row and of what was typed into it.
        const lost = new Set(
          [...leader.owed.values()].flatMap(({ key, value }) => (everStored.has(value) ? [] : [key])),
        )
        // Counts messages without matching them to rows. Lost values under `harbour` and `alameda`
        // need two messages, while two lost fields of one client need only one.
        if (lost.size > leader.messages()) problems.push(`${leader.person} wasn't told of ${[...lost]}`)
      }
    },
  }
}
