/*
 * Draws the settings icons by name through `StripIcon`. The knowledge base's and the web pages'
 * tables borrow entries from `PATHS`, so its keys are used beyond the settings.
 */
import {
  ArrowLeft,
  Bell,
  CircleDollarSign,
  FileText,
  Folder,
  Link,
  Mic,
  Monitor,
  Moon,
  Network,
  Shield,
  Sun,
  User,
} from 'lucide-react'
import { OfficeBuilding, StarWithCrosses } from './custom-icons'
import { StripIcon } from './strip-icon'

export const PATHS = {
  user: User,
  sun: Sun,
  bell: Bell,
  mic: Mic,
  shield: Shield,
  building: OfficeBuilding,
  sparkles: StarWithCrosses,
  network: Network,
  folder: Folder,
  link: Link,
  note: FileText,
  dollar: CircleDollarSign,
  monitor: Monitor,
  moon: Moon,
  back: ArrowLeft,
}
export type SettingsIconName = keyof typeof PATHS

export function SettingsIcon({ name, size }: { name: SettingsIconName; size?: number }) {
  // An omitted `size` arrives as undefined, so `StripIcon`'s default of 18 still applies.
  return <StripIcon icon={PATHS[name]} size={size} />
}
