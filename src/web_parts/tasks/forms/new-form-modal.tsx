/*
 * Asks for a template and then, unless the caller has already fixed the list, for the list that
 * receives the submissions. The chosen template doubles as the step: null shows the templates,
 * anything else the list picker. Nothing is created or closed here, since the choice is handed to
 * onCreate and the caller does the rest.
 */
import { ArrowLeft } from 'lucide-react'
import { useState } from 'react'
import { IconButton } from '../../../renderer/shared/controls/icon-button'
import { cx } from '../../../renderer/shared/cx'
import { FoundationButton } from '../../kit/controls/foundation-button'
import { Modal, ModalBody, ModalFooter, ModalHeader } from '../../kit/overlays/modal'
import { FORM_TEMPLATES, type FormTemplate, resolveFormIcon } from './form-templates'
import { ListPicker } from './list-picker'
import type { ListTree } from './list-tree'

type ChosenList = { readonly id: string; readonly name: string }

type NewFormModalProps = {
  /**
   * All three values are passed in both flows. A caller that needs only the template key may take
   * fewer parameters.
   */
  readonly onCreate: (templateKey: string, listId: string, questions: FormTemplate['questions']) => void
  /** Without it, the dialog asks for a list. */
  readonly preselectedList?: ChosenList
  /** Without it, the lists are read. */
  readonly hierarchy?: ListTree
  /** Offers only this folder's lists. */
  readonly folderId?: string
  /** Without it, the dialog can't be dismissed. */
  readonly onClose?: () => void
}

/** Picks a template, then the list that gets the submissions. */
export function NewFormModal({ onCreate, preselectedList, hierarchy, folderId, onClose }: NewFormModalProps) {
  const [template, setTemplate] = useState<FormTemplate | null>(null)
  // Going back clears the template but not this, so a list chosen earlier is still selected when
  // the person picks another template.
  const [list, setList] = useState<ChosenList | null>(null)

  // With a preselected list the first click is also the last: onCreate runs at once and the
  // template stays null, so the list step never appears. Otherwise the click only moves on to that
  // step.
  function choose(chosen: FormTemplate) {
    if (preselectedList) onCreate(chosen.key, preselectedList.id, chosen.questions)
    else setTemplate(chosen)
  }

  // Without onClose the dialog is marked as not dismissible, and the optional call makes a close
  // request do nothing.
  return (
    <Modal open size="lg" ariaLabel="New form" dismissible={onClose !== undefined} onClose={() => onClose?.()}>
      <ModalHeader
        title="New form"
        leading={
          template && (
            <IconButton label="Back to templates" onClick={() => setTemplate(null)}>
              <ArrowLeft strokeWidth={1.5} className="size-4" />
            </IconButton>
          )
        }
      />
      {template ? (
        <>
          <ModalBody>
            <h3 className="type-heading">Where do you want submissions saved?</h3>
            <p className="mb-4 text-secondary">Submissions become tasks in the list you choose.</p>
            <ListPicker
              selectedListId={list?.id ?? null}
              onSelect={(id, name) => setList({ id, name })}
              hierarchy={hierarchy}
              folderId={folderId}
            />
          </ModalBody>
          <ModalFooter>
            <FoundationButton
              tone="primary"
              disabled={!list}
              onClick={() => list && onCreate(template.key, list.id, template.questions)}
            >
              Create form
            </FoundationButton>
          </ModalFooter>
        </>
      ) : (
        <ModalBody>
          <p className="mb-4 text-secondary">Start from a template or a blank form.</p>
          <div className="grid gap-2 sm:grid-cols-2">
            {FORM_TEMPLATES.map((candidate) => (
              <TemplateCard key={candidate.key} template={candidate} onSelect={() => choose(candidate)} />
            ))}
          </div>
        </ModalBody>
      )}
    </Modal>
  )
}

function TemplateCard({ template, onSelect }: { readonly template: FormTemplate; readonly onSelect: () => void }) {
  const { icon, name, description, tintClass } = template
  // The capital letter is needed: JSX would take a lowercase name for an HTML element and not for
  // this component.
  const Icon = resolveFormIcon(icon)
  return (
    <button
      type="button"
      onClick={onSelect}
      className="flex gap-3 rounded-card border border-border p-3 text-left transition-colors duration-80 hover:bg-hover"
    >
      <span aria-hidden className={cx('grid size-9 shrink-0 place-items-center rounded-control', tintClass)}>
        <Icon />
      </span>
      <span className="grid content-start">
        <span className="type-strong">{name}</span>
        <span className="text-secondary type-caption">{description}</span>
      </span>
    </button>
  )
}
