/*
 * Lists pinned documents of one kind, procedures or statements of work, each linking to its page.
 * The header shows the full total, while the list holds just the documents that were sent, and the
 * footer makes up the difference. Without documents, a message for that kind and a link take the
 * place of the list.
 */
import { FileText } from 'lucide-react'
import { StripIcon } from '../../../../renderer/shared/icons/strip-icon'
import { Link } from '../../../runtime/navigation/link'
import type { PinnedDocuments } from '../fixed-cards-draw'
import { ActionLink, Badge, CARD_LIST, CARD_ROW, CardLink } from '../frame/card-parts'
import { CardEmptyState, DashboardCardChrome } from '../frame/dashboard-card-chrome'

const CARDS = {
  sop: { title: 'SOPs', empty: 'No SOPs pinned across visible Spaces yet.' },
  sow: { title: 'SOWs', empty: 'No SOWs pinned across visible Spaces yet.' },
}

/**
 * The kinds are the keys of `CARDS`, so a new kind can't be added without its title and its empty
 * text.
 */
type AgencySopSowCardProps = { readonly kind: keyof typeof CARDS; readonly documents: PinnedDocuments }

/** The procedures or the statements of work that are pinned in the spaces that the person sees. */
export function AgencySopSowCard({ kind, documents: { total, docs } }: AgencySopSowCardProps) {
  const { title, empty } = CARDS[kind]
  // With a total of 12 and 5 documents sent, the footer says "+ 7 more". The floor of 0 keeps a
  // total smaller than the list from giving a negative number, and at 0 the text is left out.
  const remaining = Math.max(0, total - docs.length)
  return (
    <DashboardCardChrome title={title} count={total} icon={FileText} subBadge={<Badge tone="muted">{total}</Badge>}>
      {docs.length === 0 ? (
        <CardEmptyState icon={FileText} message={empty} action={<ActionLink href="/cortex">Open Cortex</ActionLink>} />
      ) : (
        <ul className={CARD_LIST}>
          {docs.map(({ slug, title: name, trailing }) => (
            <li key={slug} className={CARD_ROW}>
              <StripIcon icon={FileText} size={16} className="shrink-0 text-secondary" />
              <Link
                href={`/cortex/${encodeURIComponent(slug)}`}
                data-tip-cut
                className="min-w-0 flex-1 truncate underline-offset-2 hover:underline"
              >
                {name}
              </Link>
              <span className="shrink-0 text-muted type-caption">{trailing}</span>
            </li>
          ))}
        </ul>
      )}
      <footer className="mt-auto flex items-center justify-between text-secondary type-caption">
        <span>{remaining > 0 && `+ ${remaining} more`}</span>
        <CardLink href="/cortex">Open all</CardLink>
      </footer>
    </DashboardCardChrome>
  )
}
