/*
 * Shows the slides preview with a made-up answer to its check, chosen by the radio buttons.
 * Choosing another answer keeps the open preview and only changes what its next request gets,
 * while the button opens a new one.
 */
import { useEffect, useState } from 'react'
import { SegmentedRadio } from '../../../renderer/shared/controls/segmented-radio'
import { jsonResponse } from '../../../renderer/shared/web/web-response'
import { FoundationButton } from '../../kit/controls/foundation-button'
import { SlidesPreviewEmbed } from '../layers/preview/slides-preview-embed'

/**
 * Each entry is the status and JSON body that the request resolves to; nothing goes over the
 * network.
 */
const ANSWERS = {
  ok: { label: 'Still there', status: 200, body: {} },
  deleted: { label: 'Deleted', status: 404, body: { error: 'not_found' } },
  revoked: { label: 'Access revoked', status: 403, body: { error: 'forbidden' } },
  inactive: { label: 'Account inactive', status: 409, body: { reason: 'connector_account_inactive' } },
}
type Answer = keyof typeof ANSWERS
const NAMES = Object.keys(ANSWERS) as Answer[] // The keys of a constant.

export const TITLE = 'Live preview of a deck, checked on each return to the window'

export function Section() {
  const [answer, setAnswer] = useState<Answer>('ok')
  // Used as the preview's key. A new number makes React discard the old preview with its state, so
  // that the address starts from the opening one again.
  const [opening, setOpening] = useState(0)
  return (
    <div className="grid max-w-md justify-items-start gap-4">
      <SegmentedRadio
        label="What the next check finds"
        options={NAMES.map((value) => ({ value, label: ANSWERS[value].label }))}
        value={answer}
        onChange={setAnswer}
      />
      <FoundationButton size="sm" onClick={() => setOpening(opening + 1)}>
        Open the preview again
      </FoundationButton>
      <div className="w-full border border-border">
        <OpenedPreview key={opening} answer={answer} />
      </div>
    </div>
  )
}

function OpenedPreview({ answer }: { readonly answer: Answer }) {
  // A frame that starts out blank has loaded before React listens. A change of its address is heard.
  const [previewUrl, setPreviewUrl] = useState('about:blank?opening')
  // Runs after the first render only, so a changed answer doesn't reload the frame.
  useEffect(() => setPreviewUrl('about:blank'), [])
  return (
    <SlidesPreviewEmbed
      previewUrl={previewUrl}
      presentationId="tidewell-march"
      fallback={<p className="p-6">The preview didn’t load.</p>}
      request={async () => jsonResponse(ANSWERS[answer].status, ANSWERS[answer].body)}
    />
  )
}
