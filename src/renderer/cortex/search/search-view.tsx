/*
 * Draws the search page from two independent sources. The words go to the web part that answers
 * them, while searchCortex matches them against the names in browse.nodes during the render
 * itself. The answer box has a failure boundary of its own, apart from the name matches. Folders
 * come as cards and documents as rows, with a note below a list that was capped.
 */
import { type ComponentType, useState } from 'react'
import { CORTEX_COPY } from '../cortex-copy'
import { CORTEX_WEB_PARTS, type WebSearchAnswerProps } from '../cortex-web-parts'
import { CardSection, entryOf, SectionHead } from '../library/cards'
import type { CortexBrowse } from '../library/cortex-browse'
import { LibraryDocumentRow } from '../library/library-document-row'
import { WebLoadFailed } from '../library/messages'
import { Crumbs, HOME_CRUMB, PageHead } from '../library/page-head'
import { searchCortex } from './search-cortex'

/** The platform's answer to the words, and below it the names in the loaded tree that contain them. */
export function SearchView({ browse, query }: { browse: CortexBrowse; query: string }) {
  const words = query.trim()
  const { folders, documents, folderTotal, documentTotal } = searchCortex(browse.nodes, words)
  const { WebSearchAnswer } = CORTEX_WEB_PARTS
  // A truncated tree may lack a node that would have matched, so the wording differs from that for
  // a full one.
  const nothing = browse.truncated ? CORTEX_COPY.searchNothingLoaded : CORTEX_COPY.searchNothing
  // The status paragraph stays in the page even when empty, because screen readers announce
  // changes inside a live region that is already there.
  return (
    <>
      <Crumbs items={[HOME_CRUMB(browse), { label: CORTEX_COPY.searchCrumb }]} />
      <PageHead icon="search" title={CORTEX_COPY.searchHeading(words)} />
      <CortexSearchAnswerBox WebSearchAnswer={WebSearchAnswer} query={words} onOpenDocument={browse.openDocument} />
      <p role="status" className="text-secondary wrap-anywhere">
        {folderTotal + documentTotal === 0 && nothing(words)}
      </p>
      {folders.length > 0 && (
        <CardSection
          label={CORTEX_COPY.folders}
          entries={folders.map(({ node, trail }) => ({ ...entryOf(browse, node), trail }))}
          now={browse.now}
        >
          <ShowingNote shown={folders.length} total={folderTotal} />
        </CardSection>
      )}
      {documents.length > 0 && (
        <section aria-label={CORTEX_COPY.documents}>
          <SectionHead label={CORTEX_COPY.documents} count={documentTotal} />
          <ul className="-mx-3">
            {documents.map(({ node, trail }) => (
              <li key={node.key}>
                <LibraryDocumentRow node={node} trail={trail} now={browse.now} onOpen={browse.openNode} />
              </li>
            ))}
          </ul>
          <ShowingNote shown={documents.length} total={documentTotal} />
        </section>
      )}
    </>
  )
}

type AnswerBoxProps = Omit<WebSearchAnswerProps, 'onNeedsNewer'> & {
  WebSearchAnswer: ComponentType<WebSearchAnswerProps>
}

export function CortexSearchAnswerBox({ WebSearchAnswer, ...props }: AnswerBoxProps) {
  // Nothing sets this back to false: once the part has asked for a newer app, the note stays for
  // later queries too, until the box is mounted anew.
  const [needsNewer, setNeedsNewer] = useState(false)
  // The section hides itself, margin included, when the part renders nothing.
  return (
    <section aria-label={CORTEX_COPY.answer} className="mb-8 empty:hidden">
      {needsNewer ? (
        <p role="status" className="text-secondary">
          {CORTEX_COPY.answerNeedsNewer}
        </p>
      ) : (
        <WebLoadFailed message={CORTEX_COPY.answerFailed} event="cortex.search_answer_failed">
          <WebSearchAnswer {...props} onNeedsNewer={() => setNeedsNewer(true)} />
        </WebLoadFailed>
      )}
    </section>
  )
}

/**
 * With 30 matching folders and the limit of 12, the copy gets 12 and 30; with 12 or fewer matches
 * nothing is drawn.
 */
function ShowingNote({ shown, total }: { shown: number; total: number }) {
  return total > shown && <p className="mt-3 text-muted type-caption">{CORTEX_COPY.searchShowing(shown, total)}</p>
}
