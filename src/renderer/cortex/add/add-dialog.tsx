/*
 * Leads from a menu of three things to add, through the choice of a destination, to the write or
 * to the intake of files and links. The option, the selected key and the folder name live here and
 * not in the steps, so they survive going back and forth. `continueTo` and `createFolder` send
 * their own writes, while `AddIntake` does its own work and reports when it is busy. Those three
 * sources make up one `busy`, which is handed to the dialog and to the controls of the steps.
 */
import { useId, useMemo, useState } from 'react'
import type { CortexTreeNode } from '../../../bridge/cortex/cortex-tree'
import { Button } from '../../shared/controls/button'
import { typeAhead } from '../../shared/focus/type-ahead'
import { ModalDialog } from '../../shared/overlays/modal-dialog'
import { CORTEX_COPY } from '../cortex-copy'
import { failureOf, useCortexChange } from '../use-cortex-change'
import { AddIntake } from './add-intake'
import { AddError, AddFoot, AddHead, AddOption, NewFolderForm } from './add-steps'
import { AddWhere } from './add-where'
import { type CortexDestination, destinationTree, findDestination } from './destinations'

/**
 * The ids "new-folder" and "intake" are also step modes: `continueTo` passes the option on as the
 * mode. Renaming one means renaming both.
 */
const OPTIONS = [
  { id: 'new-folder', icon: 'folderPlus', label: CORTEX_COPY.newFolder },
  { id: 'new-document', icon: 'filePlus', label: CORTEX_COPY.newDocument },
  { id: 'intake', icon: 'upload', label: CORTEX_COPY.addFileOrLink },
] as const

const ADD_WORDS = { refused: CORTEX_COPY.addRefused, notFound: CORTEX_COPY.destinationGone }
const DOCUMENT_WORDS = { ...ADD_WORDS, failed: CORTEX_COPY.newDocumentFailed, maybe: CORTEX_COPY.newDocumentMaybe }
const FOLDER_WORDS = { ...ADD_WORDS, failed: CORTEX_COPY.createFolderFailed, maybe: CORTEX_COPY.newFolderMaybe }

/**
 * Null means that the destination can take a folder. Any text both bars the choice and tells why.
 */
function NEW_FOLDER_REASON({ node }: CortexDestination): string | null {
  if (node.canAddSubfolder) return null
  return node.kind === 'folder' ? CORTEX_COPY.folderTooDeep : CORTEX_COPY.folderNotHere
}

/**
 * menu -> where -> new-folder | intake. A new document is made straight from "where".
 * Back goes one step up, and nothing leaves a step while its write runs.
 */
type Step =
  { readonly mode: 'menu' | 'where' } | { readonly mode: 'new-folder' | 'intake'; readonly filing: CortexDestination }

type AddDialogProps = {
  /** Selected when the destinations first show. */
  seed: CortexTreeNode
  nodes: readonly CortexTreeNode[]
  /** Called before each of the three reports. */
  onClose: () => void
  onDocumentCreated: (slug: string) => void
  onAdded: (slug: string | null) => void
  /** With the node that holds the new folder. */
  onFolderCreated: (parent: CortexTreeNode) => void
  /** A write has ended, however it went: one without an answer may still have been made. */
  onChanged: () => void
}

export function AddDialog(props: AddDialogProps) {
  const { seed, nodes, onClose, onChanged } = props
  const titleId = useId()
  const [step, setStep] = useState<Step>({ mode: 'menu' })
  const [option, setOption] = useState<(typeof OPTIONS)[number]['id']>('new-folder')
  // The seed counts only at the first render. A key is kept rather than a node, so the selection
  // is looked up afresh when `nodes` changes. If it is gone from the tree, `picked` is null and
  // Continue is disabled.
  const [selectedKey, setSelectedKey] = useState(seed.key)
  const [folderName, setFolderName] = useState('')
  const [note, setNote] = useState<string | null>(null)
  const [intakeBusy, setIntakeBusy] = useState(false)
  const newDocument = useCortexChange('create_document')
  const newFolder = useCortexChange('folder')

  const tree = useMemo(() => destinationTree(nodes), [nodes])
  const busy = newDocument.state.status === 'busy' || newFolder.state.status === 'busy' || intakeBusy
  const rule = option === 'new-folder' ? NEW_FOLDER_REASON : undefined
  const selected = findDestination(tree, selectedKey)
  // Without a rule the call gives undefined, so any destination that was found is picked. With
  // one, a reason turns the selection into null, though its row stays selected.
  const picked = selected && !rule?.(selected) ? selected : null
  // The note on a blank name outranks the failure of a write.
  const error = note ?? failureOf(newDocument.state) ?? failureOf(newFolder.state)

  // Clears the note and both writes, so that a failure from one step isn't shown in the next. The
  // selection and the typed name are left alone.
  function goTo(next: Step) {
    setNote(null)
    newDocument.reset()
    newFolder.reset()
    setStep(next)
  }

  function continueTo(filing: CortexDestination) {
    // Only the other two options have a step of their own, and the destination goes along in it.
    // From there on it is fixed, whatever happens to the selection.
    if (option !== 'new-document') return goTo({ mode: option, filing })
    // `finally` passes the answer or the error on unchanged, and calls `onChanged` before `run`
    // gets to see it. On success the order is therefore `onChanged`, `onClose`, then the report of
    // the new document.
    const send = () => vemra.cortex.createDocument({ place: filing.place }).finally(onChanged)
    typeAhead(
      newDocument.run(send, DOCUMENT_WORDS, ({ slug }) => {
        onClose()
        props.onDocumentCreated(slug)
      }),
    )
  }

  function createFolder({ node, place }: CortexDestination) {
    const name = folderName.trim()
    if (name === '') return setNote(CORTEX_COPY.newFolderNameRequired)
    // A note left standing would hide the failure of this write, as it comes first in `error`.
    setNote(null)
    const send = () => vemra.cortex.createFolder({ place, name }).finally(onChanged)
    void newFolder.run(send, FOLDER_WORDS, () => {
      onClose()
      props.onFolderCreated(node)
    })
  }

  return (
    <ModalDialog open busy={busy} labelledBy={titleId} onRequestClose={onClose}>
      <div className="flex flex-col gap-4 p-5">
        <AddHead titleId={titleId} title={titleOf(step)} busy={busy} onClose={onClose} />
        {step.mode === 'menu' && (
          <div className="grid gap-2">
            {OPTIONS.map(({ id, icon, label }) => (
              <AddOption
                key={id}
                icon={icon}
                label={label}
                autoFocus={id === option}
                onChoose={() => {
                  // Remembered for the rule and for `continueTo`, and also for Back: the menu then
                  // puts the focus on this option again.
                  setOption(id)
                  goTo({ mode: 'where' })
                }}
              />
            ))}
          </div>
        )}
        {step.mode === 'where' && (
          <>
            <AddError message={error} />
            <AddWhere
              tree={tree}
              selectedKey={selectedKey}
              unavailable={rule}
              frozen={busy}
              onSelect={setSelectedKey}
            />
            <AddFoot busy={busy} onBack={() => goTo({ mode: 'menu' })}>
              <Button
                size="bar"
                disabled={!picked}
                busy={busy}
                data-tip={busy ? CORTEX_COPY.creatingDocumentTitle : undefined}
                onClick={() => picked && continueTo(picked)}
              >
                {CORTEX_COPY.continue}
              </Button>
            </AddFoot>
          </>
        )}
        {step.mode === 'new-folder' && (
          <NewFolderForm
            name={folderName}
            error={error}
            busy={busy}
            onName={(name) => {
              setFolderName(name)
              // Typing takes back only the note on a blank name. The outcome of a failed write is
              // held by `newFolder`.
              setNote(null)
            }}
            onBack={() => goTo({ mode: 'where' })}
            onSubmit={() => createFolder(step.filing)}
          />
        )}
        {step.mode === 'intake' && (
          <AddIntake
            place={step.filing.place}
            onBusy={setIntakeBusy}
            onBack={() => goTo({ mode: 'where' })}
            onChanged={onChanged}
            onAdded={(slug) => {
              onClose()
              props.onAdded(slug)
            }}
          />
        )}
      </div>
    </ModalDialog>
  )
}

function titleOf(step: Step): string {
  // Only the two last steps carry a destination, so this check also narrows the type. For an
  // intake into "Handbook" the title is `addTo('Handbook')`.
  if ('filing' in step) return CORTEX_COPY.addTo(step.filing.node.name)
  return step.mode === 'where' ? CORTEX_COPY.addWhere : CORTEX_COPY.add
}
