/*
 * Draws the knowledge base's icons by name, outlined or filled, at 16 unless the caller gives a
 * size. The table mixes Lucide icons, a custom one, and entries borrowed from the common and the
 * settings tables, so a change to those shows here as well.
 */
import {
  Bot,
  FilePlus,
  FolderPlus,
  Image,
  Layers,
  Lightbulb,
  ListFilter,
  Minus,
  Palette,
  Pin,
  PinOff,
  Plus,
  Presentation,
  Star,
  Table2,
  Tag,
  Upload,
  Users,
} from 'lucide-react'
import { PATHS as COMMON_PATHS } from './call-icon'
import { Brain } from './custom-icons'
import { PATHS as SETTINGS_PATHS } from './settings-icon'
import { StripIcon } from './strip-icon'

const PATHS = {
  agent: Bot,
  brain: Brain,
  clients: Users,
  close: COMMON_PATHS.x,
  company: SETTINGS_PATHS.building,
  document: SETTINGS_PATHS.note,
  external: COMMON_PATHS.externalLink,
  filePlus: FilePlus,
  filter: ListFilter,
  folder: SETTINGS_PATHS.folder,
  folderPlus: FolderPlus,
  image: Image,
  kit: Palette,
  link: COMMON_PATHS.link,
  memory: Lightbulb,
  minus: Minus,
  pin: Pin,
  plus: Plus,
  search: COMMON_PATHS.search,
  sheet: Table2,
  slides: Presentation,
  space: Layers,
  star: Star,
  tag: Tag,
  unpin: PinOff,
  upload: Upload,
  video: COMMON_PATHS.video,
}
export type CortexIconName = keyof typeof PATHS

type CortexIconProps = {
  name: CortexIconName
  size?: number
  /** For a state that is on: pinned, starred. */
  filled?: boolean
}

/** The knowledge base's icons. */
export function CortexIcon({ name, size = 16, filled = false }: CortexIconProps) {
  // The outline is drawn in both cases. A filled icon also gets its inside painted in the text
  // colour, so `star` turns from a contour into a solid star.
  const fill = filled ? 'currentColor' : 'none'
  return <StripIcon icon={PATHS[name]} size={size} fill={fill} data-icon={name} className="shrink-0" />
}
