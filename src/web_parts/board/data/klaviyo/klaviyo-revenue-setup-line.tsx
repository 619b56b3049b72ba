/*
 * Shows the access note when the setup carries one, and otherwise the setup line with its link.
 * The two exclude each other, so somebody who may not connect Klaviyo isn't offered the setup
 * link.
 */
import { Link } from '../../../runtime/navigation/link'
import { SourceAccessNoteLine } from '../sources/source-access-note-line'
import type { KlaviyoRevenueSetup } from './klaviyo-revenue'

/** Stands in place of any figure until Klaviyo is connected. */
export function KlaviyoRevenueSetupLine({ setup }: { readonly setup: KlaviyoRevenueSetup }) {
  return (
    <div data-setup-state={setup.state}>
      {setup.access ? (
        <SourceAccessNoteLine note={setup.access} />
      ) : (
        <p className="text-muted">
          {setup.line}{' '}
          <Link href={setup.href} className="text-accent hover:underline">
            {setup.label}
          </Link>
        </p>
      )}
    </div>
  )
}
