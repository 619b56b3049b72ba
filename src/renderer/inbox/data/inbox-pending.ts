import { createKeptSlot } from '../../shared/reads/create-kept-slot'
import type { KeptPending } from './create-inbox-lists'

/** The pending list, as the last visit left it. The frame empties it without loading the inbox's lists. */
export const inboxPending = () => createKeptSlot<KeptPending>()
