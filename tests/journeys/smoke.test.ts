import { expect, test } from 'vitest'
import { signedInApp } from './signed-in-app'

// Every landing runs this, whatever it changed.
test('the app starts, signs in and shows data from the platform', async () => {
  const { page } = await signedInApp()
  await page.getByRole('button', { name: 'Calls', exact: true }).click()
  await expect.poll(() => page.getByRole('article').count()).toBeGreaterThan(0)
})
