import { useEffect, useEffectEvent, useMemo, useRef } from 'react'
import type { BriefPlace } from '../../../bridge/tasks/brief'
import { closeKeptBrief, noteBriefClean, noteBriefText } from '../../../renderer/shared/kept-text/kept-briefs'
import { flushBrief } from '../../../renderer/shared/kept-text/kept-saves'
import { briefPlaceOfPath } from '../../runtime/relay/brief-families'
import type { SavedBrief } from '../brief-requests'

export type DraftText = {
  readonly content: string
  /** The last text that the server confirmed. */
  readonly savedContent: string
  readonly overCap: boolean
}

type Options = {
  readonly saveUrl: string
  readonly enabled: boolean
  readonly state: DraftText
  /** The state as it is now. The last key and the last confirmation may not have been rendered when the editor goes. */
  readonly latest: () => DraftText
}

/** Hands unsaved text to the kept-text store at every change, and has the store send it when the editor goes. */
export function useBriefTeardownRescue({ saveUrl, enabled, state, latest }: Options) {
  const place = useMemo(() => (enabled ? briefPlaceOfPath(saveUrl) : null), [enabled, saveUrl])
  const inFlightRef = useRef<Promise<SavedBrief | null> | null>(null)
  const wasUnsaved = useRef(false)

  const note = useEffectEvent((at: BriefPlace, { content, savedContent, overCap }: DraftText) => {
    const isUnsaved = content !== savedContent
    if (isUnsaved) noteBriefText(at, content, savedContent, overCap)
    else if (wasUnsaved.current) noteBriefClean(at)
    wasUnsaved.current = isUnsaved
  })
  useEffect(() => {
    if (place) note(place, state)
  }, [place, state])

  const leave = useEffectEvent((at: BriefPlace) => {
    note(at, latest())
    void flushBrief(at)
    closeKeptBrief(at)
  })
  useEffect(() => (place ? () => leave(place) : undefined), [place])

  return { inFlightRef }
}
