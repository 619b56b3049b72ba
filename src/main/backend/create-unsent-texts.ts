import { errorName } from '../../bridge/error-name'
import type { KeepRequest, KeptRecord, UnsentKind } from '../../bridge/tasks/kept-brief'
import type { StartTimer } from '../../bridge/time/start-timer'
import type { Log } from './logger'

const KEEP_WAIT_MS = 300

/** The encrypted file of what people have typed and not saved. */
export type KeptTexts = {
  readonly keep: (request: Omit<KeepRequest, 'brief'> & { readonly brief: KeptRecord }) => Promise<unknown>
  readonly unsent: (userId: string, kind: UnsentKind) => Promise<readonly KeptRecord[]>
  /** False without a keychain: the texts then last until the app quits. */
  readonly onDisk: () => Promise<boolean>
}
export type UnsentText = {
  readonly text: string
  /** Null for somebody who hasn't chosen a workspace. */
  readonly workspaceId: string | null
  /** Nobody has typed in it since the person signed in. */
  readonly isFromBefore?: boolean
}

export type UnsentDeps = {
  readonly kept: KeptTexts
  readonly startTimer: StartTimer
  readonly now: () => number
}
type Deps = UnsentDeps & {
  readonly kind: UnsentKind
  /** Null keeps them in memory only. */
  readonly userId: string | null
  readonly log: Log
}

/**
 * What one person has typed into the boxes of one kind and not sent, by the thing that it answers. It outlives the window
 * in memory, and a quit and a sign-out in the person's encrypted file.
 */
export function createUnsentTexts({ kind, kept, userId, startTimer, now, log }: Deps) {
  const texts = new Map<string, UnsentText>()
  const typedIn = new Set<string>()
  /** What the file doesn't hold yet, with the workspace of each. */
  const unwritten = new Map<string, string | null>()
  /** Their last write failed. */
  const failed = new Set<string>()
  const writes = new Set<Promise<void>>()
  let stopTimer: (() => void) | null = null
  let isLoaded = userId === null

  async function load() {
    if (userId === null) return
    try {
      for (const { placeId, workspace, text } of await kept.unsent(userId, kind)) {
        if (!text || typedIn.has(placeId)) continue
        texts.set(placeId, { text: text.content, workspaceId: workspace || null, isFromBefore: true })
      }
    } catch (error) {
      log.error('unsent_texts.unread', { kind, error: errorName(error) })
    } finally {
      isLoaded = true
    }
  }
  const loaded = load()

  function changed(id: string, workspaceId: string | null) {
    typedIn.add(id)
    unwritten.set(id, workspaceId)
    stopTimer ??= startTimer(KEEP_WAIT_MS, writeNow)
  }

  function writeNow() {
    stopTimer?.()
    stopTimer = null
    if (userId === null) return
    for (const [id, workspaceId] of unwritten) {
      const write = keep(userId, id, workspaceId).finally(() => writes.delete(write))
      writes.add(write)
    }
    unwritten.clear()
  }

  async function keep(person: string, id: string, workspaceId: string | null) {
    const content = texts.get(id)?.text
    const unsaved = { baseContent: '', sent: [], why: 'unsaved' as const, since: now() }
    const text = content === undefined ? null : { content, ...unsaved }
    const brief = { kind, placeId: id, workspace: workspaceId ?? '', slug: null, title: '', text, aside: [] }
    try {
      await kept.keep({ userId: person, brief, event: 'typed' })
      failed.delete(id)
    } catch (error) {
      failed.add(id)
      if (!unwritten.has(id)) unwritten.set(id, workspaceId) // The next write takes it along.
      log.error('unsent_texts.not_kept', { kind, error: errorName(error) })
    }
  }

  return {
    /** Resolves once the texts of earlier runs are there. */
    loaded,
    get: (id: string) => texts.get(id),
    all: () => [...texts],

    set(id: string, text: UnsentText) {
      texts.set(id, text)
      changed(id, text.workspaceId)
    },
    delete(id: string): boolean {
      const text = texts.get(id)
      texts.delete(id)
      if (text || !isLoaded) changed(id, text?.workspaceId ?? null)
      return text !== undefined
    },

    /** Whether a quit would lose nothing. */
    isSafe: async () => userId !== null && failed.size === 0 && (await kept.onDisk()),
    /** Writes what still waits, and resolves once all of it is in the file. */
    async written() {
      writeNow()
      await Promise.all(writes)
    },
  }
}
