/*
 * Shows the new-form dialog and the agents' avatar bubbles inside a page frame with a made-up
 * workspace. The dialog appears twice, once with a tree of lists handed to it and once without, so
 * that both ways of getting the lists can be seen.
 */
import { useState } from 'react'
import { Specimen } from '../../../renderer/shared/gallery/specimen'
import { FoundationButton } from '../../kit/controls/foundation-button'
import { InboxAgentAvatarBubble } from '../recurring/inbox-agent-avatar-bubble'
import { WebPageFrame } from '../web-page-frame'
import type { ListTree } from './list-tree'
import { NewFormModal } from './new-form-modal'

/**
 * In the first folder a list's name doubles as its id, so the names there must differ.
 */
const TREE: ListTree = [
  {
    spaceId: 'projects',
    spaceName: 'Projects',
    folders: [
      {
        folderId: 'harbour',
        folderName: 'Harbour Hall',
        lists: ['Main hall', 'Seat measurements'].map((listName) => ({ listId: listName, listName })),
      },
      { folderId: 'kiyose', folderName: 'Kiyose Library', lists: [{ listId: 'reading', listName: 'Reading room' }] },
    ],
  },
]

export const TITLE = 'Task pages'

/** What the app's own pages don't show: a form that is made outside any list, and an agent's mark. */
export function Section() {
  return (
    <WebPageFrame workspaceId="gallery">
      <div className="grid gap-6">
        <Specimen title="A new form that asks for its list: given, then read">
          <NewForm label="Given lists" hierarchy={TREE} />
          <NewForm label="Read lists" />
        </Specimen>
        <Specimen title="Agents: with each mark">
          {(['success', 'warning', 'neutral'] as const).map((tone) => (
            <InboxAgentAvatarBubble key={tone} agentName="Survey" dotTone={tone} />
          ))}
        </Specimen>
      </div>
    </WebPageFrame>
  )
}

/**
 * The dialog is mounted only while open, so each opening starts with fresh state.
 */
function NewForm({ label, hierarchy }: { readonly label: string; readonly hierarchy?: ListTree }) {
  const [open, setOpen] = useState(false)
  // Serves both for closing and for creating. What was chosen is dropped, so this callback makes
  // no form.
  const close = () => setOpen(false)
  return (
    <>
      <FoundationButton onClick={() => setOpen(true)}>{label}</FoundationButton>
      {open && <NewFormModal hierarchy={hierarchy} onClose={close} onCreate={close} />}
    </>
  )
}
