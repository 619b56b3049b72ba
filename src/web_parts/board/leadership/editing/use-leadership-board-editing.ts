import { useEffect, useLayoutEffect, useMemo, useRef, useState } from 'react'
import { useLatest } from '../../../../renderer/shared/use-latest'
import type { LeadershipOverride, OverrideTarget } from '../overrides/leadership-override'
import { setOverrideOperations } from '../overrides/override-operations'
import { buildLeadershipBoardFromSource } from '../payload/build-board-from-source'
import type { LeadershipBoardEditing } from '../payload/leadership-source'
import type { LeadershipBoardView } from '../view/leadership-board-view'
import { createBaseVersions } from './base-versions'
import { type BoardEditIndex, boardEditIndex } from './board-edit-index'
import { type BoardEditor, boardEditor } from './board-editor'
import { keepSameParts } from './keep-same-parts'
import { applyOperationsLocally, OPTIMISTIC_AUTHOR } from './local-operations'
import {
  type FocusRequest,
  type OverrideStore,
  receivedStore,
  sameBoard,
  seededStore,
  shownOverrides,
} from './override-store'
import { useConflictChoices } from './use-conflict-choices'
import { useOverrideSaves } from './use-override-saves'

type Preview = { readonly target: OverrideTarget; readonly value: string | number; readonly at: string }

export type LeadershipBoardEditingState = {
  /** The board with every change, also with those that are on their way. */
  readonly view: LeadershipBoardView | null
  /** `null` when the board can't be changed. */
  readonly editor: BoardEditor | null
  /** A save is on its way, or a preview is shown. */
  readonly busy: boolean
}

/** Lets a leader change the board that `served` and `editing` come from. `onStored` hears the month of each save. */
export function useLeadershipBoardEditing(
  served: LeadershipBoardView | null,
  editing: LeadershipBoardEditing | null,
  onStored: (month: string) => void,
): LeadershipBoardEditingState {
  const [kept, keep] = useState(() => seededStore(editing))
  const [shownPreview, setPreview] = useState<Preview | null>(null)
  const isNewBoard = kept.from !== editing && !sameBoard(kept.from, editing)
  const store = kept.from === editing ? kept : receivedStore(kept, editing)
  if (store !== kept) keep(store)
  if (isNewBoard && shownPreview) setPreview(null)
  const preview = isNewBoard ? null : shownPreview

  const host = useNewestStore(store, editing, keep)
  const { save, withdrawAdd } = useOverrideSaves({ ...host, onSave: () => setPreview(null), onStored })
  const resolveConflict = useConflictChoices(store, host, save)
  const bases = useBaseVersions(host.store, editing)
  const [edits] = useState(() => ({
    setFocus: (focus: FocusRequest | null) => host.update((next) => (next.focus === focus ? next : { ...next, focus })),
    showPreview: (target: OverrideTarget, value: string | number | null) =>
      setPreview(value === null ? null : { target, value, at: new Date().toISOString() }),
  }))

  const { confirmed, pending, conflicts, draftResets, announcement, focus } = store
  const shown = useMemo(() => shownOverrides(confirmed, pending), [confirmed, pending])
  const input = editing?.current.input
  const index = useMemo(() => (input ? boardEditIndex(input, shown) : null), [input, shown])
  const drawn = useMemo(() => (preview && index ? withPreview(shown, preview, index) : shown), [shown, preview, index])
  const [reuseLastView] = useState(createViewReuse)
  const isTried = drawn !== shown
  const view = useMemo(
    () => reuseLastView(boardViewOf(served, editing, drawn), isTried),
    [reuseLastView, served, editing, drawn, isTried],
  )

  // A request holds for one drawing: the row that it names takes the focus as it appears.
  useEffect(() => {
    if (focus) host.update((next) => (next.focus === focus ? { ...next, focus: null } : next))
  }, [focus, host])

  const marks = view?.overrides
  const newestEditor = useMemo(() => {
    if (!index || !marks) return null
    const { begin, cancel, takeBase } = bases
    return boardEditor({
      ...{ index, marks, conflicts, draftResets, announcement, focusRequest: focus },
      ...{ save, withdrawAdd, resolveConflict, begin, cancel, takeBase },
      ...{ setFocus: edits.setFocus, preview: edits.showPreview },
    })
  }, [index, marks, conflicts, draftResets, announcement, focus, save, withdrawAdd, resolveConflict, bases, edits])

  return { view, editor: useEditorOfRows(newestEditor), busy: pending.length > 0 || preview !== null }
}

/** A row that hasn't changed still holds the editor of its last render. Its actions go to the newest one. */
function useEditorOfRows(newest: BoardEditor | null): BoardEditor | null {
  const latest = useLatest(newest)
  const [actions] = useState(
    (): Pick<BoardEditor, 'commit' | 'reset' | 'keep'> => ({
      commit: (target, value) => latest.current?.commit(target, value) ?? null,
      reset: (target) => latest.current?.reset(target),
      keep: (target) => latest.current?.keep(target),
    }),
  )
  return useMemo(() => newest && { ...newest, ...actions }, [newest, actions])
}

/** Reaches the newest store and input from saves and presses, which outlive the drawing that they began in. */
function useNewestStore(
  store: OverrideStore,
  editing: LeadershipBoardEditing | null,
  keep: (store: OverrideStore) => void,
) {
  const newest = useRef({ store, editing }).current
  useLayoutEffect(() => {
    Object.assign(newest, { store, editing })
  })
  const [host] = useState(() => ({
    store: () => newest.store,
    editing: () => newest.editing,
    update(transition: (store: OverrideStore) => OverrideStore) {
      newest.store = transition(newest.store)
      keep(newest.store)
    },
  }))
  return host
}

function useBaseVersions(store: () => OverrideStore, editing: LeadershipBoardEditing | null) {
  const [bases] = useState(() => createBaseVersions(store))
  const month = editing && `${editing.dashboardId} ${editing.spreadsheetId} ${editing.current.month}`
  // biome-ignore lint/correctness/useExhaustiveDependencies: the versions belong to one month of one board.
  useLayoutEffect(() => bases.forgetAll(), [bases, month])
  return bases
}

function withPreview(
  shown: readonly LeadershipOverride[],
  { target, value, at }: Preview,
  index: BoardEditIndex,
): readonly LeadershipOverride[] {
  const operations = setOverrideOperations(null, target, value, index.source(target), index.shown(target))
  return applyOperationsLocally(shown, operations, at, OPTIMISTIC_AUTHOR)
}

/**
 * Unchanged parts of the view keep their identity. While a value is only previewed, the marks of changed cells stay as
 * they were, so that only the figures that depend on it render again.
 */
function createViewReuse() {
  let last: LeadershipBoardView | null = null
  return (view: LeadershipBoardView | null, isTried: boolean): LeadershipBoardView | null => {
    last = keepSameParts(last, view && last && isTried ? { ...view, overrides: last.overrides } : view)
    return last
  }
}

/** The served view for as long as nothing differs from it, or else one that is worked out here. */
function boardViewOf(
  served: LeadershipBoardView | null,
  editing: LeadershipBoardEditing | null,
  overrides: readonly LeadershipOverride[],
): LeadershipBoardView | null {
  if (!editing || (served && overrides === editing.current.overrides)) return served
  const source = { ...editing, current: { ...editing.current, overrides: [...overrides] } }
  const view = buildLeadershipBoardFromSource(source, { cockpit: served?.cockpit === true })
  // No builder hides pay: only the server knows who is looking.
  return served?.salariesHidden ? { ...view, salariesHidden: true } : view
}
