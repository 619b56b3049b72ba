/*
 * Shows the document body once for each of several sample files, side by side. Each sample lays a
 * few fields over the shared sample document, and the render branch is worked out from the merged
 * result, so a MIME type or address alone decides which body appears. Two deck notices are placed
 * directly, without a document. The root handles download clicks and failed pictures for all the
 * samples.
 */
import type { SyntheticEvent } from 'react'
import { Specimen } from '../../renderer/shared/gallery/specimen'
import { AGENT_AVATAR_PATHS } from '../kit/faces/agent-avatars'
import { WebPartRoot } from '../kit/web-part-root'
import { CortexDocBody } from './cortex-doc-body'
import { SlidesEmptyNotice, SlidesFallbackNotice } from './decks/deck-notices'
import type { DocReaderView } from './reader-view'
import { resolveCortexDocRenderBranch } from './render-branch'
import { sampleDocument } from './sample-document'
import { takeDownloadClick } from './web-doc-viewer'

export const TITLE = 'The document reader'

const DECK_URL = 'https://docs.google.com/presentation/d/gallery/edit'
/**
 * Each key serves as both React key and title. No sample sets `hasOriginal`, so it stays true and
 * no branch reports a missing original.
 */
const DOCUMENTS: Readonly<Record<string, Partial<DocReaderView>>> = {
  'A Word file or a presentation': { sourceMimeType: 'application/msword' },
  'A workbook without text': { sourceMimeType: 'application/vnd.ms-excel', contentMarkdown: '' },
  'A file in Google Drive': { sourceUrl: 'https://drive.google.com/file/d/gallery' },
  'A text from a file': { sourceMimeType: 'text/plain' },
  'An empty text': { sourceMimeType: 'text/plain', contentMarkdown: '' },
  'A picture': { sourceMimeType: 'image/png' },
}

export function Section() {
  // The empty callback still cancels the click's default action, so a download link leads nowhere
  // here.
  return (
    <WebPartRoot
      className="grid gap-6 lg:grid-cols-2"
      onClickCapture={(event) => takeDownloadClick(event, () => {})}
      onErrorCapture={showSamplePicture}
    >
      {Object.entries(DOCUMENTS).map(([title, fields]) => (
        <Specimen key={title} title={title}>
          <Body fields={fields} canDownloadSource />
        </Specimen>
      ))}
      <Specimen title="A picture that may not be downloaded">
        <Body fields={{ sourceMimeType: 'image/png' }} canDownloadSource={false} />
      </Specimen>
      <Specimen title="A deck without slides, and one without an address">
        <SlidesEmptyNotice sourceUrl={DECK_URL} />
        <SlidesFallbackNotice sourceUrl={null} />
      </Specimen>
    </WebPartRoot>
  )
}

/** Only the web app serves a picture document's file to an element. */
function showSamplePicture({ target }: SyntheticEvent) {
  // The new address replaces the one ending in "/source", so a failing replacement without that
  // ending can't start the swap again.
  if (target instanceof HTMLImageElement && target.src.endsWith('/source')) target.src = AGENT_AVATAR_PATHS[0]
}

function Body({ fields, canDownloadSource }: { fields: Partial<DocReaderView>; canDownloadSource: boolean }) {
  const doc = sampleDocument(fields)
  return (
    <CortexDocBody
      {...{ doc, canDownloadSource }}
      branch={resolveCortexDocRenderBranch(doc)}
      fileAccess={{ confirmed: canDownloadSource, checkFailed: !canDownloadSource }}
      className="w-full"
    />
  )
}
