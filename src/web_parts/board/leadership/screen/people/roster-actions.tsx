/*
 * Offers adding a person, copying today to planned and resetting the roster. Without an editor the
 * same three buttons are disabled and carry the tip. With one, `EditorActions` calls the editor,
 * tells the outcome of a copy or a refused reset in a toast, and shows a refused add below the
 * buttons.
 */
import { useState } from 'react'
import { useConfirm } from '../../../../kit/overlays/confirm-dialog'
import { useToast } from '../../../../kit/overlays/toasts'
import { DisabledButton } from '../../controls/read-only-controls'
import type { BoardEditor } from '../../editing/board-editor'
import { ActionButton, AddButton, AddError, useAddButtonRef } from '../rows/row-buttons'
import { ADD_ROSTER_FOCUS_KEY } from '../rows/row-keys'

export const ADD_PERSON = 'Add person'
const COPY_TODAY_TO_PLANNED = 'Copy today to planned'
const RESET_TO_DEFAULTS = 'Reset to the sheet'
const NOTHING_TO_RESET = 'Nothing on the roster was changed.'
const RESET_ROSTER_TITLE = 'Reset the whole roster?'
const RESET_ROSTER_DESCRIPTION = 'All changes to people on this board go, and the sheet’s values show again.'
const RESET_ROSTER_CONFIRM = 'Reset roster'

const ROW_CLASS = 'flex flex-wrap items-center gap-2'

type RosterActionsProps = { readonly editor: BoardEditor | null; readonly tip: string }

export function RosterActions({ editor, tip }: RosterActionsProps) {
  // The hooks are in `EditorActions`, so this early return can't change their order.
  if (editor) return <EditorActions editor={editor} />
  return (
    <div className={ROW_CLASS}>
      <DisabledButton primary tip={tip}>
        {ADD_PERSON}
      </DisabledButton>
      <DisabledButton tip={tip}>{COPY_TODAY_TO_PLANNED}</DisabledButton>
      <DisabledButton tip={tip}>{RESET_TO_DEFAULTS}</DisabledButton>
    </div>
  )
}

function EditorActions({ editor }: { readonly editor: BoardEditor }) {
  // True after an add that gave something other than null. A successful add, a copy or a reset
  // clears it.
  const [wasRefused, setRefused] = useState(false)
  const confirm = useConfirm()
  const { showToast } = useToast()
  const addRef = useAddButtonRef(editor, ADD_ROSTER_FOCUS_KEY)

  function copy() {
    setRefused(false)
    const message = editor.copyTodayToPlanned()
    // Without a message there is no toast.
    if (message) showToast({ message })
  }
  async function reset() {
    setRefused(false)
    // Asked before the dialog, so that nobody confirms a reset which is then refused.
    const refusal = editor.resetRefusal('roster')
    if (refusal) return void showToast({ message: refusal, tone: 'error' })
    const isConfirmed = await confirm({
      title: RESET_ROSTER_TITLE,
      description: RESET_ROSTER_DESCRIPTION,
      confirmLabel: RESET_ROSTER_CONFIRM,
      tone: 'danger',
    })
    // Closing the dialog without confirming leaves the roster as it is.
    if (isConfirmed) editor.resetRows('roster')
  }

  return (
    <div className="grid gap-2">
      <div className={ROW_CLASS}>
        <AddButton buttonRef={addRef} onPress={() => setRefused(editor.addRosterRow() !== null)}>
          {ADD_PERSON}
        </AddButton>
        <ActionButton idle={null} onPress={copy}>
          {COPY_TODAY_TO_PLANNED}
        </ActionButton>
        <ActionButton idle={editor.changeCount('roster') === 0 ? NOTHING_TO_RESET : null} onPress={() => void reset()}>
          {RESET_TO_DEFAULTS}
        </ActionButton>
      </div>
      {/* Asked again each time, so that it goes once the other row has a name of its own. */}
      <AddError>{wasRefused ? editor.rosterAddRefusal() : null}</AddError>
    </div>
  )
}
