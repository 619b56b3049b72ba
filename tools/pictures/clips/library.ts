/*
 * Pictures the Clips page with a clip shared, uploading, waiting, failed, missing or about to be
 * deleted. withClips decides which clips are there at the start, and copyLink sets off the upload.
 * To stop an upload partway, afterThreePieces has to run before copyLink, so that the faults are
 * there when the first piece is sent.
 */
import type { Page } from 'playwright-core'
import { SIGNED_RESUMABLE_PATH } from '../../../src/main/clips/sharing/create-clip-tus'
import { SAMPLE_FILES } from '../../../stand_in/clips/seed-clips'
import type { FaultEffect } from '../../../stand_in/platform/faults'
import type { Platform } from '../../../stand_in/platform/start-platform'
import { button, openClips, videoReady, withClips } from '../../../tests/journeys/clips/clips-screen'
import type { Picture } from '../picture'

const LONG_TITLE =
  'Harbour Hall: how the new reflectors over the stage change what the back of the balcony hears, seat by seat'

export const PICTURES: readonly Picture[] = [
  {
    name: 'clips-shared',
    ...withClips(),
    async show(page) {
      await copyLink(page)
      await button(page, 'Link copied').waitFor()
    },
  },
  {
    name: 'clips-empty',
    async show(page) {
      await openClips(page)
      await page.getByText('No clips yet').waitFor()
    },
  },
  {
    name: 'clips-long-title-uploading',
    ...withClips([{ from: SAMPLE_FILES.plain, title: LONG_TITLE, durationMs: 14_057 }]),
    async show(page, _app, platform) {
      // A delay of 20 seconds on the next piece holds the upload still at 44%, long enough to take
      // the picture.
      afterThreePieces(platform, { kind: 'slow', ms: 20_000 })
      await copyLink(page)
      await page.getByText('Uploading… 44%').waitFor()
    },
  },
  {
    name: 'clips-waiting',
    ...withClips(),
    async show(page, _app, platform) {
      afterThreePieces(platform, { kind: 'drop' })
      await copyLink(page)
      await page.getByText('Waiting for a connection… 44%').waitFor()
    },
  },
  {
    name: 'clips-failed',
    ...withClips(),
    async show(page, _app, platform) {
      // A refusal, unlike the dropped connection above, ends in an alert and not in waiting.
      afterThreePieces(platform, { kind: 'refuse', status: 400, code: 'refused' })
      await copyLink(page)
      await page.getByRole('alert').waitFor()
    },
  },
  {
    name: 'clips-file-missing',
    ...withClips([{ from: null, durationMs: 83_000, source: { kind: 'screen', name: null } }]),
    async show(page) {
      // This clip has no file, so there is no video to wait for; copyLink, which waits for one,
      // can't be used here.
      await openClips(page)
      await button(page, 'Remove from Clips').waitFor()
    },
  },
  {
    name: 'clips-delete',
    ...withClips(),
    async show(page) {
      await copyLink(page)
      await button(page, 'Link copied').waitFor()
      await button(page, 'Delete').click()
      // The checkbox belongs to the question asked before deleting. The picture stops there, and
      // nothing is deleted.
      await page.getByRole('checkbox').waitFor()
    },
  },
]

async function copyLink(page: Page) {
  await openClips(page)
  await videoReady(page)
  await button(page, 'Copy link').click()
  // Moves the pointer off the button, so neither its hover look nor a tooltip gets into the
  // picture.
  await page.mouse.move(0, 0)
}

/**
 * Lets three pieces of an upload through and applies the given fault to what follows.
 */
function afterThreePieces({ faults }: Platform, fault: FaultEffect) {
  // The slash at the end limits the faults to addresses below the path, where the pieces go, and
  // leaves alone the request to the path itself that creates the upload.
  const path = `${SIGNED_RESUMABLE_PATH}/`
  faults.add({ ...fault, path })
  // This harmless delay of one millisecond is used up after three requests. It is added last
  // because it has to be met before the lasting fault above; in the other order no piece might get
  // through.
  faults.add({ kind: 'slow', ms: 1, path, times: 3 })
}
