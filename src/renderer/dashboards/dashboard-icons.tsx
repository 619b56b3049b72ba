/*
 * Pairs each dashboard control with its icon and size, so that the column, the header and the menu
 * draw them alike; `shrink-0` keeps an icon whole when a long name beside it takes up the row.
 */
import { ChartColumn, Ellipsis, ExternalLink, House, Plus, Share, User } from 'lucide-react'
import { StripIcon } from '../shared/icons/strip-icon'

type Sized = { readonly size?: number }

export const HomeIcon = () => <StripIcon icon={House} size={16} className="shrink-0" />
export const BoardIcon = ({ size = 16 }: Sized) => <StripIcon icon={ChartColumn} size={size} className="shrink-0" />
export const SharedBoardIcon = ({ size = 16 }: Sized) => <StripIcon icon={User} size={size} className="shrink-0" />

export const MoreIcon = () => <StripIcon icon={Ellipsis} size={16} className="shrink-0" />
/**
 * This one and `ExternalIcon` are drawn smaller, at 14 instead of 16.
 */
export const ShareIcon = () => <StripIcon icon={Share} size={14} className="shrink-0" />
export const ExternalIcon = () => <StripIcon icon={ExternalLink} size={14} className="shrink-0" />
export const PlusIcon = () => <StripIcon icon={Plus} size={16} className="shrink-0" />
