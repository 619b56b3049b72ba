/*
 * Decides how a document's content is shown and renders it. The order of the questions matters: a
 * body that exists only on the web comes first, then kinds without a preview, then text with
 * widgets or chips, and plain markdown takes the rest. Files and live text both need a `reader`.
 * Without one, a file gives way to the message with the web link, and live text to plain markdown.
 * A file can also give way later, when its viewer reports that it needs a newer app.
 */
import { Download } from 'lucide-react'
import { type ReactNode, useMemo, useState } from 'react'
import type { CortexDocument, DocumentWithReader } from '../../../../bridge/cortex/cortex-document'
import { DATE_CHIP_SCHEME, REMINDER_CHIP_SCHEME } from '../../../../bridge/markdown/chip-links'
import { MENTION_HREF_PREFIX } from '../../../../bridge/markdown/mention-links'
import { PAGE_LINK_HREF_PREFIX } from '../../../../bridge/markdown/page-links'
import { scanWidgetLines } from '../../../../bridge/markdown/widget-envelopes'
import { Button } from '../../../shared/controls/button'
import { viewerKindWords } from '../../../shared/cortex/cortex-icons'
import { FileNotice } from '../../../shared/cortex/file-notice'
import { StripIcon } from '../../../shared/icons/strip-icon'
import { CORTEX_COPY } from '../../cortex-copy'
import { CORTEX_WEB_PARTS } from '../../cortex-web-parts'
import { OpenOnWeb, WebLoadFailed } from '../../library/messages'
import { DOCUMENT_COPY as COPY } from '../document-copy'
import { CortexFilePicture } from './cortex-file-picture'
import { CortexMarkdown } from './cortex-markdown'
import { ReaderMessage, ReaderNote, ViewerSkeleton } from './reader-pieces'

/** Their text was read out of a file that nothing here can render. */
const NO_PREVIEW_KINDS = new Set(['word', 'presentation'])
/**
 * 'image' is missing here because fileBodyOf answers for it first. A kind found in neither place
 * gets only the message with the web link.
 */
const VIEWER_KINDS = new Set(['pdf', 'csv', 'video', 'google-doc', 'google-sheet', 'google-slide', 'drive'])
const CHIP_SCHEMES = [MENTION_HREF_PREFIX, PAGE_LINK_HREF_PREFIX, DATE_CHIP_SCHEME, REMINDER_CHIP_SCHEME]

type DocumentBodyProps = {
  document: CortexDocument
  workspaceId: string
  webLink: string | null
  onOpenDocument: (slug: string) => void
  /**
   * Without it no download button is shown, and a web_only file isn't shown in the app either,
   * since its viewer requires it.
   */
  onDownload?: () => void
}

/** Chooses how a document is shown: as its file, as its text with live widgets and chips, or as plain markdown. */
export function DocumentBody({ document, workspaceId, webLink, onOpenDocument, onDownload }: DocumentBodyProps) {
  const { body, viewerKind, canDownloadSource } = document
  if (body.kind === 'web_only') {
    // Built before the choice because it serves twice: by itself, and inside CortexFileBody as
    // what is left when the file can't be shown.
    const onWeb = (
      <ReaderMessage title={COPY.webOnlyTitle} text={COPY.webOnlyText(viewerKindWords(viewerKind))}>
        <OpenOnWeb href={webLink} />
        {canDownloadSource && onDownload && <DownloadButton onDownload={onDownload} />}
      </ReaderMessage>
    )
    return fileBodyOf(document) && onDownload ? (
      <CortexFileBody {...{ document, workspaceId, onWeb, onDownload }} />
    ) : (
      onWeb
    )
  }
  // From here on the body is known to hold markdown, since the web_only branch has returned.
  if (NO_PREVIEW_KINDS.has(viewerKind)) {
    return <NoPreviewBody {...{ document, onOpenDocument, onDownload }} markdown={body.markdown} />
  }
  const readable = withReader(document)
  // Plain markdown would show a chip's stored words: no page's name, and a time in somebody else's zone.
  const hasLiveParts = body.widgets > 0 || CHIP_SCHEMES.some((scheme) => body.markdown.includes(`](${scheme}`))
  // Without a reader this falls through to TextBody, which says how many widgets it left out.
  if (hasLiveParts && readable) {
    return <CortexWidgetText document={readable} workspaceId={workspaceId} />
  }
  return <TextBody {...body} onOpenDocument={onOpenDocument} />
}

function fileBodyOf({ viewerKind }: CortexDocument): 'picture' | 'viewer' | null {
  if (viewerKind === 'image') return 'picture'
  return VIEWER_KINDS.has(viewerKind) ? 'viewer' : null
}

/**
 * A type guard, so the components that need a reader get the narrower type without a cast.
 */
const hasReader = (document: CortexDocument): document is DocumentWithReader => document.reader !== null
const withReader = (document: CortexDocument) => (hasReader(document) ? document : null)

type FileBodyProps = { document: CortexDocument; workspaceId: string; onWeb: ReactNode; onDownload: () => void }

function CortexFileBody({ document, workspaceId, onWeb, onDownload }: FileBodyProps) {
  const { WebDocViewer } = CORTEX_WEB_PARTS
  // Nothing here sets it back: once a viewer has asked for a newer app, the message stays until
  // this component is unmounted.
  const [needsNewer, setNeedsNewer] = useState(false)
  const onNeedsNewer = () => setNeedsNewer(true)
  // Treating the document as if it had no reader skips both branches below, so the note and the
  // web message take their place.
  const readable = needsNewer ? null : withReader(document)
  if (readable && fileBodyOf(document) === 'picture') {
    return <CortexFilePicture document={readable} onNeedsNewer={onNeedsNewer} />
  }
  // Keyed by slug, so another document mounts a new viewer and takes over neither a failure nor
  // anything else the last one held. CortexWidgetText does the same.
  if (readable) {
    return (
      <WebLoadFailed key={document.slug} message={COPY.viewerFailed} event="cortex.viewer_failed">
        <WebDocViewer
          {...{ workspaceId, onNeedsNewer, onDownload }}
          document={readable}
          fallback={<ViewerSkeleton label={COPY.viewerLoading} />}
        />
      </WebLoadFailed>
    )
  }
  return (
    <>
      {needsNewer && <ReaderNote role="status">{COPY.viewerNeedsNewer}</ReaderNote>}
      {onWeb}
    </>
  )
}

function CortexWidgetText({ document, workspaceId }: { document: DocumentWithReader; workspaceId: string }) {
  const { WebWidgetText } = CORTEX_WEB_PARTS
  const skeleton = <ViewerSkeleton label={CORTEX_COPY.documentLoading} />
  return (
    <WebLoadFailed key={document.slug} message={COPY.viewerFailed} event="cortex.widget_text_failed">
      <WebWidgetText document={document} workspaceId={workspaceId} fallback={skeleton} />
    </WebLoadFailed>
  )
}

type NoPreviewProps = Pick<DocumentBodyProps, 'document' | 'onOpenDocument' | 'onDownload'> & { markdown: string }

function NoPreviewBody({ document, markdown, onOpenDocument, onDownload }: NoPreviewProps) {
  const hasText = markdown.trim() !== ''
  // Without a reader nothing says that the original is gone, so it is taken to exist.
  const hasOriginal = document.reader?.hasOriginal ?? true
  // An undefined `download` does two things: it hides the button and changes the sentence, so the
  // notice doesn't offer what can't be done.
  const download = hasOriginal && document.canDownloadSource ? onDownload : undefined
  const title = hasOriginal ? COPY.noPreviewTitle : COPY.noOriginalTitle
  const line = hasOriginal ? COPY.noPreview(hasText, download !== undefined) : COPY.noOriginal(hasText)
  return (
    <>
      <FileNotice title={title} body={line} className="mb-6">
        {download && <DownloadButton onDownload={download} />}
      </FileNotice>
      {hasText && <CortexMarkdown onOpenDocument={onOpenDocument}>{markdown}</CortexMarkdown>}
    </>
  )
}

type TextBodyProps = { markdown: string; widgets: number; onOpenDocument: (slug: string) => void }

function TextBody({ markdown, widgets, onOpenDocument }: TextBodyProps) {
  // Kept between renders, so the lines aren't scanned again until the text or the number of
  // widgets changes.
  const text = useMemo(() => (widgets > 0 ? withoutWidgetLines(markdown) : markdown), [markdown, widgets])
  // Emptiness is judged on the original markdown. A document of widgets alone is therefore not
  // called empty; its note says what is on the web.
  return (
    <>
      {widgets > 0 && <ReaderNote>{COPY.widgetsOnWeb(widgets)}</ReaderNote>}
      {markdown.trim() === '' ? (
        <p className="text-muted">{COPY.documentEmpty}</p>
      ) : (
        <CortexMarkdown onOpenDocument={onOpenDocument}>{text}</CortexMarkdown>
      )}
    </>
  )
}

/** They are markup, and would show as text. */
function withoutWidgetLines(markdown: string): string {
  // A widget's line is emptied, not removed, so the text around it doesn't run together: “a”, a
  // widget line and “b” become “a”, a blank line and “b”, which are still two paragraphs.
  return [...scanWidgetLines(markdown)].map(({ line, widgetId }) => (widgetId === null ? line : '')).join('\n')
}

function DownloadButton({ onDownload }: { onDownload: () => void }) {
  return (
    <Button variant="secondary" size="bar" onClick={onDownload}>
      <StripIcon icon={Download} size={16} />
      {COPY.downloadOriginal}
    </Button>
  )
}
