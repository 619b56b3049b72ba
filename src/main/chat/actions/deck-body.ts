import type { DeckBody } from '../../../bridge/chat/proposal-body'
import { calendarDayLabel } from '../../../bridge/time/calendar-day-label'
import { DAY_MS } from '../../../bridge/time/time-units'
import { listOf, type Payload, recordOf, textOf } from './payload-fields'

const UNIVERSAL_TIME = /^(Etc\/)?(UTC|UCT|GMT|Universal|Zulu|Z)$/i

export function deckBody(payload: Payload, why: string | null): DeckBody {
  const brandedTemplate = textOf(payload.templateName) || (textOf(payload.templateId) ? 'Your branded template' : null)
  const slides = brandedTemplate ? [] : listOf(payload.slides)
  return {
    kind: 'deck',
    title: textOf(payload.title),
    template: brandedTemplate ?? (slides.length > 0 ? 'Plain, from the outline' : 'Still being chosen'),
    reportingWindow: reportingWindow(recordOf(recordOf(payload.oracleSnapshot).window)),
    outline: slides.map((slide, index) => textOf(recordOf(slide).heading)?.trim() || `Slide ${index + 1}`),
    why,
  }
}

function reportingWindow({ startDate, endDate, timezone }: Payload): string | null {
  const start = textOf(startDate) ?? ''
  const end = textOf(endDate) ?? ''
  if (!calendarDayLabel(start) || !calendarDayLabel(end) || end < start) return null
  const endsMonth = new Date(Date.parse(end) + DAY_MS).getUTCDate() === 1
  const partial = start.slice(0, 7) === end.slice(0, 7) && !endsMonth ? ' (partial)' : ''
  const zone = textOf(timezone)
  return `${start} to ${end}${partial}${zone && !UNIVERSAL_TIME.test(zone) ? ` · ${zone}` : ''}`
}
