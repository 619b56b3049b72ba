import type { Picture } from './picture'

export const PICTURES: readonly Picture[] = [
  {
    name: 'settings',
    async show(page) {
      await page.getByRole('button', { name: /Solberg/ }).click()
      await page.getByRole('menuitem', { name: 'Settings' }).click()
      await page.getByRole('heading', { level: 1, name: 'Profile' }).waitFor()
    },
  },
]
