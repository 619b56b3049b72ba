import { AlarmClock } from 'lucide-react'
import type { ReactElement } from 'react'
import { defaultUrlTransform, type ExtraProps, type UrlTransform } from 'react-markdown'
import { chipReadingOf } from '../../../bridge/markdown/chip-links'
import { mentionLabelFromText, mentionUserIdFromHref } from '../../../bridge/markdown/mention-links'
import { isPageLinkHref, PAGE_LINK_LABEL } from '../../../bridge/markdown/page-links'
import { chipMomentText, writerTimeZone } from '../dates/chip-times'
import { ChipIcon } from './chip-icon'
import { chipLabel } from './chip-label'
import {
  CHIP_HREF_ATTRIBUTE,
  MENTION_CLASS_NAME,
  MENTION_USER_ID_ATTRIBUTE,
  PAGE_LINK_CLASS_NAME,
  REMINDER_SPOKEN_PREFIX,
} from './chip-look'

type LinkElement = NonNullable<ExtraProps['node']>

/** These three let their links' addresses past the renderer, which empties every scheme that it doesn't know. */
export const keepMentionHrefs = keepHrefs((href) => mentionUserIdFromHref(href) !== null)
export const keepPageHrefs = keepHrefs(isPageLinkHref)
export const keepChipHrefs = keepHrefs((href) => chipReadingOf(href) !== null)

export function pageLinkOrNull(href: string | undefined): ReactElement | null {
  return isPageLinkHref(href) ? <span className={PAGE_LINK_CLASS_NAME}>{PAGE_LINK_LABEL}</span> : null
}

/** A date or a reminder. One without a label is still a chip, and renders nothing. */
export function dateChipOrNull(href: string | undefined, link: LinkElement | undefined): ReactElement | null {
  const reading = chipReadingOf(href ?? '')
  if (!reading) return null
  // A moment's label was written in somebody else's time zone.
  const label = 'at' in reading ? chipMomentText(reading.at, writerTimeZone()) : chipLabel(reading, textOf(link))
  // biome-ignore lint/complexity/noUselessFragments: null would mean that the link is no chip.
  if (!label) return <></>
  return (
    <span {...{ [CHIP_HREF_ATTRIBUTE]: href }} className={PAGE_LINK_CLASS_NAME}>
      {reading.kind === 'reminder' && (
        <>
          <ChipIcon icon={AlarmClock} />
          <span className="sr-only">{REMINDER_SPOKEN_PREFIX}</span>
        </>
      )}
      {label}
    </span>
  )
}

export function mentionOrNull(href: string | undefined, link: LinkElement | undefined): ReactElement | null {
  const userId = mentionUserIdFromHref(href)
  if (!userId) return null
  return (
    <span {...{ [MENTION_USER_ID_ATTRIBUTE]: userId }} dir="auto" className={MENTION_CLASS_NAME}>
      @{mentionLabelFromText(textOf(link))}
    </span>
  )
}

function keepHrefs(isKept: (href: string) => boolean) {
  return (next: UrlTransform = defaultUrlTransform): UrlTransform =>
    (url, key, element) =>
      key === 'href' && isKept(url) ? url : next(url, key, element)
}

function textOf(node: LinkElement['children'][number] | undefined): string {
  if (node?.type === 'text') return node.value
  return node?.type === 'element' ? node.children.map(textOf).join('') : ''
}
