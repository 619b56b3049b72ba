import { Building2, Calendar, Mic, Plus, Tag } from 'lucide-react'
import { StripIcon } from '../../../shared/icons/strip-icon'

const PATHS = { add: Plus, client: Building2, month: Calendar, tag: Tag, capture: Mic }

/** The icons of the filters, by their keys. */
export function CallsFilterIcon({ name, className }: { name: keyof typeof PATHS; className?: string }) {
  return <StripIcon icon={PATHS[name]} data-icon={name} className={className} />
}
