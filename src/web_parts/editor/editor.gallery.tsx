/*
 * Shows the editor and its save states side by side with made-up data, so that they can be looked
 * at without a stored document. Two live editors differ in their slash menu and starting text. The
 * save lines and the restored copy are the real components, given fixed states.
 */
import { EditorContent, useEditor } from '@tiptap/react'
import { Specimen } from '../../renderer/shared/gallery/specimen'
import type { SaveView } from './document/create-autosave'
import { RestoredCopyRetry, RestoredCopyStatus } from './document/restored-copy'
import { SavedIndicator } from './document/saved-indicator'
import { DOCUMENT_BODY_CLASS } from './document-body'
import { documentEditorExtensions } from './extensions/document-editor-extensions'

/**
 * Holds a heading, bold text, a link, a picture and a table, to show how each is drawn.
 */
const TEXT = `## Reading room
Measured **twice**, as [the standard](https://vemra.test/standard) asks. ![The hall](https://vemra.test/hall.png)

| Room | Reverberation |
| --- | --- |
| Foyer | 2.2 s |`

/**
 * The quiet state that each entry of `SAVE_LINES` is laid over. An entry names only what differs,
 * and is spread last so that it wins.
 */
const SAVED = { dirty: false, saving: false, overCap: false, conflict: false, error: null }
const SAVE_LINES: Readonly<Record<string, Partial<SaveView>>> = {
  saved: {},
  dirty: { dirty: true },
  saving: { saving: true },
  failed: { error: "Couldn't save your changes. You don't have permission to do this." },
  overCap: { overCap: true },
  conflict: { conflict: true },
}

export const TITLE = 'The editor'

export function Section() {
  // Three minutes back: 180 seconds divided by 60 makes the first line read "Saved 3m ago".
  const lastSavedISO = new Date(Date.now() - 180_000).toISOString()
  return (
    <div className="grid grid-cols-1 gap-8">
      <Specimen title="The redesigned slash menu: type /">
        <SampleEditor label="Redesigned" content={TEXT} taskMgmtRedesign />
      </Specimen>
      <Specimen title="The classic slash menu: type /">
        <SampleEditor label="Classic" content="" taskMgmtRedesign={false} />
      </Specimen>
      <Specimen title="The save line">
        {Object.entries(SAVE_LINES).map(([name, view]) => (
          <SavedIndicator key={name} {...SAVED} lastSavedISO={lastSavedISO} {...view} />
        ))}
      </Specimen>
      <Specimen title="A restored copy">
        <RestoredCopyStatus state="loading" />
        <RestoredCopyStatus state="failed" />
        <RestoredCopyRetry state="failed" onRetry={() => {}} />
      </Specimen>
    </div>
  )
}

type SampleProps = { label: string; content: string; taskMgmtRedesign: boolean }

/**
 * With no uploader and no people passed to the extensions, a sample takes no pasted picture and
 * opens no menu on "@".
 */
function SampleEditor({ label, content, taskMgmtRedesign }: SampleProps) {
  // With `immediatelyRender` off, the editor is null in the first render. A new label builds
  // another editor.
  const editor = useEditor(
    {
      content,
      extensions: documentEditorExtensions({ placeholder: 'Type / for commands', taskMgmtRedesign, emojiSlash: true }),
      injectCSS: false,
      immediatelyRender: false,
      editorProps: { attributes: { class: DOCUMENT_BODY_CLASS, 'aria-label': label } },
    },
    [label],
  )
  return <EditorContent editor={editor} className="w-full max-w-140" />
}
