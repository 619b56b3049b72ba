import { FoundationButton } from '../../../kit/controls/foundation-button'
import type { A2uiComponent } from '../../spec/catalogue/component-schema'
import { a2uiRememberedWayBack } from '../../spec/planning/variant-families'
import { DataNote } from '../../views/data-note'
import { useA2uiVariantChoice } from '../variants/variant-choice'
import { A2UI_VARIANT_LABELS } from '../variants/variant-copy'
import { A2UI_BLOCK_FILL_COPY, A2uiBlockOutline, useBlockFill } from './block-fill'

type EntryNodeProps = { readonly node: A2uiComponent; readonly title: string; readonly readOnly: boolean }

/** Stands in for a card whose data is missing or couldn't be read. A card that was drawn otherwise can go back. */
export function A2uiUnboundNode(props: EntryNodeProps & { readonly message: string }) {
  const { node, title, readOnly, message } = props
  const choice = useA2uiVariantChoice()
  const origin = choice && !readOnly ? a2uiRememberedWayBack(node, choice.origins[node.id]) : null
  const note = <DataNote title={title} message={message} />
  if (!choice || !origin) return note
  const label = A2UI_VARIANT_LABELS[origin.component].toLowerCase()
  return (
    <div className="flex h-full min-w-0 flex-col items-start gap-2">
      <div className="grid w-full grow">{note}</div>
      <FoundationButton
        size="sm"
        aria-label={`Show ${title || 'this block'} as a ${label} again`}
        onClick={() => choice.choose(node.id, origin.component)}
      >
        Show as a {label} again
      </FoundationButton>
    </div>
  )
}

/** Stands in for a card that the server sent no data for. */
export function A2uiAbsentEntry(props: EntryNodeProps) {
  const fill = useBlockFill()
  if (fill === 'filling') return <A2uiBlockOutline title={props.title} />
  return <A2uiUnboundNode {...props} message={fill === 'cut' ? A2UI_BLOCK_FILL_COPY.cut : 'No data.'} />
}
