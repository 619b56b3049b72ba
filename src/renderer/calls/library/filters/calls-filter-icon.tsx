/*
 * Looks up the icon for a filter's key, or for 'add', and draws it with StripIcon.
 */
import { Building2, Calendar, Mic, Plus, Tag } from 'lucide-react'
import { StripIcon } from '../../../shared/icons/strip-icon'

/**
 * Callers pass filter keys as names, so a new filter needs an entry here to compile.
 */
const FILTER_GROUP_ICONS = { client: Building2, month: Calendar, tag: Tag, capture: Mic }
const ICONS = { ...FILTER_GROUP_ICONS, add: Plus }

/** The icons of the filters, by their keys. */
export function CallsFilterIcon({ name, className }: { name: keyof typeof ICONS; className?: string }) {
  return <StripIcon icon={ICONS[name]} data-icon={name} className={className} />
}
