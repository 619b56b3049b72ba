import { useEffect, useSyncExternalStore } from 'react'
import { startTimer } from '../../../bridge/time/start-timer'
import { createKeptTextStore } from './create-kept-text-store'
import { isFailing, type KeptPlace, type KeptTextState, placeKey } from './kept-text-state'

/** The page's one store. */
export const keptTexts = createKeptTextStore({
  keepBrief: (request) => vemra.tasks.keepBrief(request),
  keptBriefs: () => vemra.tasks.keptBriefs(),
  startTimer,
  now: () => Date.now(),
  newId: () => crypto.randomUUID(),
})

export const {
  startKeptBriefs,
  stopKeptBriefs,
  setKeptBriefsWorkspace,
  keptBriefsLoaded,
  keptBrief,
  keptBriefsNow,
  openKeptBrief,
  closeKeptBrief,
  noteBriefText,
  noteBriefClean,
  briefSaved,
  briefPaused,
  putBriefTextAside,
  dropBriefText,
  dropBriefAside,
  dropKeptBrief,
  keptBriefGone,
  showKeptPlace,
} = keptTexts

const useSnapshot = () => useSyncExternalStore(keptTexts.subscribe, keptTexts.snapshot)

export const useKeptBriefs = () => useSnapshot().records

/** Tests whether main refused to keep a place's text. */
export function useNotKept() {
  const { notKept } = useSnapshot()
  return (place: KeptPlace) => notKept.has(placeKey(place))
}

/** Tests whether a place's text will be gone when the app quits. */
export function useKeptHereOnly() {
  const { notKept, onDisk } = useSnapshot()
  return (place: KeptPlace) => !onDisk || notKept.has(placeKey(place))
}

/**
 * Whether the notice above the editor tells of a failed save. It takes over the editor's `error`, so that one message says
 * it all.
 */
export function useTellsOfFailure(isIts: (record: KeptTextState) => boolean, error: string | null): boolean {
  const failing = useSyncExternalStore(keptTexts.subscribe, () =>
    keptTexts.keptBriefsNow().find((record) => record.open && isFailing(record) && isIts(record)),
  )
  useEffect(() => {
    if (failing && error !== null) keptTexts.explainFailure(failing, error)
  }, [failing, error])
  return failing !== undefined
}

/** Tests whether a place is known to have been deleted, or closed to the person. */
export function useKeptGone() {
  const { gone } = useSnapshot()
  return (place: KeptPlace) => gone.has(placeKey(place))
}

/** The key of the place whose page is on screen, without an editor. */
export const useShownPlace = () => useSnapshot().shown

export const useCannotKeepYet = () => useSnapshot().cannotKeepYet

/** Aside copies that are safe on disk don't count: they can wait for weeks, and must not hold up a restart. */
export const useBriefsAtRisk = () =>
  useSyncExternalStore(keptTexts.subscribe, () => {
    const { records, notKept, onDisk } = keptTexts.snapshot()
    return records.some((one) => one.text || (one.aside.length > 0 && (!onDisk || notKept.has(placeKey(one)))))
  })
