import { webReload } from '../../../renderer/shared/web/web-signals'
import { FoundationButton } from '../../kit/controls/foundation-button'
import { useConfirm } from '../../kit/overlays/confirm-dialog'
import { BRIEF_COPY } from '../brief-copy'

type Props = { readonly isDirty: boolean; readonly onKeepMine?: () => void }

/** Says that saving is paused. A host with a notice of its own about the kept text hides this one by its test id. */
export function BriefConflictNotice({ isDirty, onKeepMine }: Props) {
  const confirmDiscardUnsavedChanges = useConfirmDiscard()
  async function reload() {
    if (await confirmDiscardUnsavedChanges(isDirty, BRIEF_COPY.reloadQuestion)) webReload()
  }
  return (
    <div role="alert" data-testid="brief-conflict-banner" className="mt-3 rounded-card px-4 py-3 tone-amber">
      <p className="text-secondary">
        {BRIEF_COPY.changed} {BRIEF_COPY.paused}
      </p>
      <div className="mt-2 flex flex-wrap gap-2">
        <FoundationButton size="sm" onClick={reload}>
          {BRIEF_COPY.reload}
        </FoundationButton>
        {onKeepMine && (
          <FoundationButton size="sm" onClick={onKeepMine}>
            {BRIEF_COPY.keepMine}
          </FoundationButton>
        )}
      </div>
    </div>
  )
}

/** Gives the question before a reload. It resolves true when nothing is unsaved, or the person agrees to lose it. */
export function useConfirmDiscard() {
  const confirm = useConfirm()
  return async (dirty: boolean, description: string): Promise<boolean> =>
    !dirty || confirm({ title: BRIEF_COPY.reloadTitle, description, confirmLabel: BRIEF_COPY.reload, tone: 'danger' })
}
