import { type SyntheticEvent, useState } from 'react'

/** Playback that ran on for so long shows that the renewed link was good. */
const PLAYED_ON_MS = 5_000

type Handler = (event: SyntheticEvent<HTMLMediaElement>) => void
type Handlers = { readonly onLoadedMetadata: Handler; readonly onSeeked: Handler; readonly onTimeUpdate: Handler }

/** Lets a broken recording ask for one new link, and for the next only after that one has played. */
export function useAskAgainGuard<Given extends Handlers>(handlers: Given) {
  const [guard] = useState(() => ({ hasAsked: false, playedFromMs: 0 })) // Mutable state that needs no render.
  const positionOf = ({ currentTarget }: SyntheticEvent<HTMLMediaElement>) => currentTarget.currentTime * 1000
  const passOnAndStartAt =
    (handler: Handler): Handler =>
    (event) => {
      handler(event)
      guard.playedFromMs = positionOf(event)
    }
  return {
    handlers: {
      ...handlers,
      onLoadedMetadata: passOnAndStartAt(handlers.onLoadedMetadata),
      onSeeked: passOnAndStartAt(handlers.onSeeked),
      onTimeUpdate(event: SyntheticEvent<HTMLMediaElement>) {
        handlers.onTimeUpdate(event)
        if (positionOf(event) >= guard.playedFromMs + PLAYED_ON_MS) guard.hasAsked = false
      },
    },
    mayAskAgain: () => !guard.hasAsked,
    asked() {
      guard.hasAsked = true
    },
  }
}
