/*
 * Takes the place of the draft list when the mailbox has a problem, and offers a way to the page
 * that deals with it. Title, sentence and button text are looked up by the kind of problem in one
 * table, so they belong together. The button is exported on its own, for places that don't need
 * the frame.
 */
import { Mail } from 'lucide-react'
import type { MailboxProblem } from '../../../../bridge/inbox/email-drafts'
import { Button } from '../../../shared/controls/button'
import { buttonClass } from '../../../shared/controls/button-class'
import { StripIcon } from '../../../shared/icons/strip-icon'
import { EmptyState } from '../../../shared/states/empty-state'
import { EMAIL_COPY, EMAIL_MAILBOX_COPY } from '../email-copy'

/**
 * A null `link` means that there is no page to open yet or at all, and the button then gives a
 * reason instead.
 */
type Props = { readonly mailbox: MailboxProblem; readonly link: string | null; readonly onOpen: () => void }

export function MailboxGate(props: Props) {
  const { title, sentence } = EMAIL_MAILBOX_COPY[props.mailbox]
  return (
    <section aria-label={title}>
      <EmptyState framed icon={<StripIcon icon={Mail} size={16} />} title={title} description={sentence}>
        <GmailButton {...props} />
      </EmptyState>
    </section>
  )
}

/** Opens the web app's page where the mailbox is connected. */
export function GmailButton({
  mailbox,
  link,
  onOpen,
  variant = 'primary',
}: Props & { variant?: 'primary' | 'secondary' }) {
  const { action } = EMAIL_MAILBOX_COPY[mailbox]
  // An anchor without an address can't be followed, so a button that explains itself takes its
  // place.
  if (link === null) {
    return (
      <Button variant={variant} size="bar" disabledReason={EMAIL_COPY.noGmailLink}>
        {action}
      </Button>
    )
  }
  // `onOpen` runs beside the browser's own opening of the new tab and doesn't replace it.
  return (
    <a href={link} target="_blank" rel="noreferrer noopener" onClick={onOpen} className={buttonClass(variant, 'bar')}>
      {action}
    </a>
  )
}
