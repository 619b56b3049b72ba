/*
 * Holds the row that the outcome cards share, with its icons and links. A card passes an icon, a
 * sentence and its actions, and the row takes care of alignment, wrapping and the announcement to
 * screen readers.
 */
import { Check, CircleAlert, Clock, LoaderCircle, Pause } from 'lucide-react'
import type { ReactNode } from 'react'
import { buttonClass } from '../../../renderer/shared/controls/button-class'
import { Link } from '../../runtime/navigation/link'
import { COPY } from './run-copy'

/**
 * The icons are hidden from screen readers, since the label beside them says the same in words.
 */
const ICON = { size: 16, strokeWidth: 2, 'aria-hidden': true }

export const Spinner = () => <LoaderCircle {...ICON} className="text-secondary motion-safe:animate-spin" />
export const CheckIcon = () => <Check {...ICON} className="text-accent" />
export const ClockIcon = () => <Clock {...ICON} className="text-secondary" />
export const PauseIcon = () => <Pause {...ICON} className="text-secondary" />
export const AlertIcon = () => <CircleAlert {...ICON} className="text-secondary" />

type ResultRowProps = {
  readonly icon: ReactNode
  readonly label: string
  /** Its actions. */
  readonly children?: ReactNode
}

/** What every card of a run's outcome is built on. */
export function ResultRow({ icon, label, children }: ResultRowProps) {
  // The icon box is one line high (`1lh`), which keeps the icon level with the first line of a
  // long label. `whitespace-pre-line` keeps the line breaks of a run's own message, and
  // `empty:hidden` removes the action row, margin included, when a card has no actions.
  return (
    <div className="flex gap-3">
      <span className="flex h-[1lh] shrink-0 items-center">{icon}</span>
      <div className="min-w-0 flex-1">
        <p role="status" className="whitespace-pre-line wrap-anywhere">
          {label}
        </p>
        <div className="mt-2 flex flex-wrap items-center gap-x-3 gap-y-2 empty:hidden">{children}</div>
      </div>
    </div>
  )
}

export function CardLink({ href, testId, label }: { href: string; testId: string; label: string }) {
  return (
    <Link href={href} data-testid={testId} className={buttonClass('link')}>
      {label} →
    </Link>
  )
}

export function IntegrationsLink() {
  return <CardLink href="/settings/integrations" testId="run-open-integrations" label={COPY.openIntegrations} />
}
