import { expect, test } from 'vitest'
import { signedOutApp } from '../signed-in-app'

test('markdown with a long URL and a long code line fits a narrow grid', async () => {
  const { page } = await signedOutApp()
  await page.evaluate(() => history.replaceState(null, '', '#gallery/faces'))
  await page.reload()
  const paragraph = page.getByText('The launch moves')
  const width = await paragraph.evaluate((element) => {
    // The markdown's own root is the nearest grid. Two auto-sized grids around it grow to its minimum width.
    const parent = element.closest('.grid')?.parentElement
    parent?.setAttribute('style', 'display: grid; max-width: none')
    parent?.parentElement?.style.setProperty('display', 'grid')
    parent?.parentElement?.style.setProperty('width', '300px')
    return element.scrollWidth
  })
  expect(width).toBe(300)
})
