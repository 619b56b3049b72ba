import type { Page } from 'playwright-core'
import { vi } from 'vitest'
import { expectAccessible } from '../expect-accessible'

/** A poll can read the view again at any moment, which dims it for a while. So only a lasting violation counts. */
export const expectTasksAccessible = (page: Page) => vi.waitFor(() => expectAccessible(page), { timeout: 30_000 })
