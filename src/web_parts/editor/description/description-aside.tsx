/*
 * Shows the versions of a description that were set aside for one place, and lets the person use,
 * delete or copy each of them. The versions come from the store of kept briefs through a hook, and
 * the buttons change that store rather than a local list. The text of a version reaches the editor
 * only through `onUse`.
 */
import { useState } from 'react'
import { Button } from '../../../renderer/shared/controls/button'
import { CopyTextButton } from '../../../renderer/shared/kept-text/copy-text-button'
import { dropBriefAside, putBriefTextAside, useKeptBriefs } from '../../../renderer/shared/kept-text/kept-briefs'
import { KEPT_TEXT_COPY, KEPT_WORDS } from '../../../renderer/shared/kept-text/kept-text-copy'
import { type KeptPlace, type KeptTextState, placeKey } from '../../../renderer/shared/kept-text/kept-text-state'
import { NoticeBox } from '../../../renderer/shared/kept-text/notice-box'
import { UnsavedVersion } from '../../../renderer/shared/kept-text/unsaved-version'
import { PANEL_COPY } from '../../../renderer/shared/tasks/panel-copy'

const COPY = KEPT_TEXT_COPY.notice

type Props = { place: KeptPlace; disabled: boolean; onUse: (markdown: string) => void }

/** The person's versions that were set aside, because the description changed before they were saved. */
export function DescriptionAside(props: Props) {
  const { place } = props
  // Places are compared by key, so equal places match even as separate objects. A missing record
  // counts as an empty list, and the notice isn't shown.
  const versions = useKeptBriefs().find((record) => placeKey(record) === placeKey(place))?.aside ?? []
  if (versions.length === 0) return null
  return (
    // The box passes the focus on to the editor beside this mark.
    <div data-unsaved-brief>
      <NoticeBox
        title={versions.length === 1 ? COPY.asideTitle : COPY.asidesTitle(versions.length)}
        text={`${COPY.asideText(KEPT_WORDS[place.kind])} ${PANEL_COPY.descriptionAsideReplaces}`}
        controls={versions.map((version) => <Version key={version.id} {...props} version={version} />)}
      />
    </div>
  )
}

function Version({ place, disabled, version, onUse }: Props & { version: KeptTextState['aside'][number] }) {
  // Deleting takes two clicks, and the first button becomes the way back in between. Each version
  // holds this state for itself.
  const [isSure, setSure] = useState(false)
  const drop = () => dropBriefAside(place, version.id)

  function take() {
    // The order matters: the current text is set aside before `onUse` replaces it, and the version
    // is dropped last, once the editor has its text.
    putBriefTextAside(place)
    onUse(version.content)
    drop()
  }

  return (
    <>
      <UnsavedVersion text={version.content} isBeingDeleted={isSure} />
      <Button variant="secondary" size="small" disabled={disabled} onClick={isSure ? () => setSure(false) : take}>
        {isSure ? COPY.goBack : COPY.useMine}
      </Button>
      <Button variant={isSure ? 'delete' : 'secondary'} size="small" onClick={isSure ? drop : () => setSure(true)}>
        {COPY.deleteMine}
      </Button>
      <CopyTextButton text={version.content} />
    </>
  )
}
