/*
 * Adds the board's card choice and its Klaviyo figures to the payload of the stores.
 */
import { useMemo } from 'react'
import { a2uiStoreCardsChoiceOf } from '../../controls/card-choices'
import { a2uiStoreCardsKlaviyoOf } from '../../controls/view-choices'
import type { BoundViewProps } from '../../spec/board-view'
import { A2uiStoreCards } from '../stores/store-cards'

export function BoardStoreCards({ title, source, data, context }: BoundViewProps<'StoreCards'>) {
  const { spec, bound } = context
  // Kept until the spec or the bound answer is replaced, so a plain render passes the same value
  // on.
  const klaviyo = useMemo(() => a2uiStoreCardsKlaviyoOf(spec, bound), [spec, bound])
  return (
    <A2uiStoreCards
      title={title}
      source={source}
      data={data}
      choice={a2uiStoreCardsChoiceOf(spec, bound)}
      klaviyo={klaviyo}
    />
  )
}
