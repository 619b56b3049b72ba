/*
 * Joins the routes, commands and options about calls into one object for the platform. The product
 * and backend route groups are built from the same `state`, so a change made through one group can
 * show in another's answers. The option texts describe settings that the calls code reads, such as
 * `callsPerPage` for the list.
 */
import type { Domain } from '../domain'
import { ANALYZER_PAGES, analyzerRoutes } from './analyzer/analyzer-routes'
import { askRoutes } from './ask/ask-routes'
import { callRoutes } from './call-routes'
import { stillRoutes } from './meeting-stills'
import { notetakerRoutes, pausingCommand } from './notetaker-routes'
import { playlistRoutes } from './organizing/playlist-routes'
import { tagRoutes } from './organizing/tag-routes'
import { organizingRoutes } from './organizing-routes'
import { recordingRoutes } from './recording/recording-routes'
import { pushingCommand, reviewRoutes } from './review-routes'
import { sharingRoutes } from './sharing-routes'

export const callsDomain = {
  productRoutes: (state) => [
    ...analyzerRoutes(state),
    ...askRoutes(state),
    ...callRoutes(state),
    ...notetakerRoutes(state),
    ...organizingRoutes(state),
    ...playlistRoutes(state),
    ...reviewRoutes(state),
    ...sharingRoutes(state),
    ...tagRoutes(state),
  ],
  // These pages need no state. The spread hands out a new array each time.
  publicRoutes: () => [...ANALYZER_PAGES],
  backendRoutes: (state) => [...recordingRoutes(state), ...stillRoutes(state)],
  commands: [pausingCommand, pushingCommand],
  options: {
    calls: 'about how many calls there are',
    callsPerPage: 'how many calls a page of the list holds',
    transcriptLines: 'the least number of lines in every transcript',
  },
} satisfies Domain
