import { z } from 'zod'
import type { PandaDocBody } from '../../../bridge/chat/proposal-body'
import { counted } from '../../../bridge/counted'
import { calendarDayLabel } from '../../../bridge/time/calendar-day-label'
import { type Payload, recordOf, textOf } from './payload-fields'

const count = z.int().nonnegative()
const contractPreview = z.object({
  preview: z.object({
    contractCount: count,
    datesReadFor: count.catch(0),
    truncated: z.boolean().catch(false),
    titles: z.string().array().catch([]),
  }),
  clientDateProposals: z.unknown().array().catch([]),
  contract_details_withheld: z.boolean().catch(false),
})

/** The preview of an import of signed contracts. */
export function readPandaDocBody(payload: Payload): PandaDocBody {
  const read = contractPreview.safeParse(payload).data
  if (!read) return { kind: 'pandadoc', preview: null }
  const { contractCount, datesReadFor, truncated, titles } = read.preview
  const more = truncated ? ' (PandaDoc has more; the import brings them across on later runs)' : ''
  const rest = datesReadFor < contractCount ? '; the rest are read on approval and written only into empty fields' : ''
  return {
    kind: 'pandadoc',
    preview: {
      countLine: `${counted(contractCount, 'signed contract')} found${more}`,
      titles,
      withheld: read.contract_details_withheld,
      datesLine: contractCount === 0 ? null : `Dates read for ${datesReadFor} of ${contractCount} contracts now${rest}`,
      clientDates: read.clientDateProposals.map(recordOf).map(clientDateLine),
    },
  }
}

function clientDateLine({ match, clientName, start, end, ...proposal }: Payload): string {
  const client = textOf(clientName)
  const title = textOf(proposal.title) ?? 'Untitled'
  if (match === 'not_read') {
    return client
      ? `${client} (${title}): dates could not be read`
      : `${title}: could not be read, so no dates are proposed`
  }
  if (match === 'no_client_match' || !client) return `${title}: no client match`
  return `${client}: start ${dateLabel(start)}, end ${dateLabel(end)}`
}

const dateLabel = (day: unknown) => calendarDayLabel(textOf(day)) ?? 'not found'
