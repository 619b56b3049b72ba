/*
 * Holds the player's texts and chooses the explanation for a recording that can't be played. The
 * choice looks first at the wording for Vemra's own recorder, then at the general wording.
 */
import type { UnplayableState } from './recording-availability'

export const PLAYER_COPY = {
  playbackPosition: 'Position',
  speakers: 'In this call',
  speaking: 'speaking',
  play: 'Play',
  volume: 'Volume',
  fullScreen: 'Full screen',
  tryAgain: 'Try again',
  withheldForPause: 'Not offered, because the notetaker was paused',
  loading: 'Loading the recording…',
  loadError: "Couldn't load the recording.",
  playbackError: 'The recording stopped playing.',
  audioOnly: 'Sound only, no video was recorded.',
  mediaLabel: (title: string) => `Recording of ${title}`,
}

type StateCopy = { readonly title: string; readonly description: string }

/** Why there is nothing to play, by whether Vemra's own recorder recorded the call. */
export function playerStateCopy(state: UnplayableState, recordedByVemraRecorder: boolean): StateCopy {
  // A state without its own wording falls through to the general table: `no_media` reads "No
  // recording" whoever recorded the call.
  return (recordedByVemraRecorder && OWN_RECORDER_COPY[state]) || PLAYER_STATE_COPY[state]
}

/**
 * Must stay complete, because it is the last resort: the `Record` type makes a new unplayable
 * state a type error until it has a text here.
 */
const PLAYER_STATE_COPY: Readonly<Record<UnplayableState, StateCopy>> = {
  fetching: {
    title: 'The recording is on its way',
    description: 'It usually comes a few minutes after the call.',
  },
  denied: {
    title: 'The recording is kept elsewhere',
    description: 'The service that recorded this call does not hand it out.',
  },
  no_media: { title: 'No recording', description: 'This call was not recorded.' },
}

const OWN_RECORDER_COPY: Readonly<Partial<Record<UnplayableState, StateCopy>>> = {
  fetching: {
    title: 'The recording is on its way',
    description: 'It is still coming from the computer that recorded it.',
  },
  denied: { title: 'The recording was not taken', description: 'Vemra recorded this call, but could not store it.' },
}
