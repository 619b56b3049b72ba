import { createContext, useContext, useState } from 'react'
import { callDisplayTitle } from '../../../bridge/calls/call-display-title'
import type { CallTagSummary } from '../../../bridge/calls/call-fields'
import type { CallListItem } from '../../../bridge/calls/call-list'
import { FormError } from '../../shared/fields/form-error'
import { CallTagReadOnly } from './call-tag'
import { CallTagMenu } from './call-tag-menu'
import { callTagStateKey } from './call-tag-state'

type Tagging = {
  readonly tagOptions: readonly CallTagSummary[]
  /** Identifies the tab and the filters. */
  readonly listKey: string
  readonly onTagSaved: () => void
  readonly onManageTags?: () => void
}
type HeldMessage = { readonly text: string; readonly listKey: string; readonly stateKeys: readonly string[] }

/** Reaches the table's cells past their memoised rows. Null for a person who may not tag. */
export const TaggingContext = createContext<Tagging | null>(null)

/** A row's tag. A failure shows under it until a read brings another tag, or the list is another. */
export function CallTagCell({ item }: { readonly item: CallListItem }) {
  const tagging = useContext(TaggingContext)
  const [message, setMessage] = useState<HeldMessage | null>(null)
  const server = { tag: item.tag ?? null, source: item.tagSource ?? null }
  if (!tagging) return <CallTagReadOnly state={server} />

  const { tagOptions, listKey, onTagSaved, onManageTags } = tagging
  const isCurrent = message?.listKey === listKey && message.stateKeys.includes(callTagStateKey(server))
  return (
    <div className="grid min-w-0 grid-cols-1 gap-1">
      <CallTagMenu
        callId={item.id}
        title={callDisplayTitle(item)}
        read={item}
        tags={tagOptions}
        {...{ server, onManageTags }}
        onSaved={onTagSaved}
        onMessage={(text, concerns = [server]) =>
          setMessage(text === null ? null : { text, listKey, stateKeys: concerns.map(callTagStateKey) })
        }
      />
      {isCurrent && <FormError>{message.text}</FormError>}
    </div>
  )
}
