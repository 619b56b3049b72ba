/*
 * Takes a brand kit through its life as an admin: files are dropped, the kit is generated, a
 * colour is edited and saved, and a proposal is confirmed. The pane is then reopened to see that
 * the platform kept it all. The end compares hsvToHex, which the colour picker's code provides,
 * with Chromium's own conversion, using the page that is already open.
 */
import { expect, test } from 'vitest'
import { hsvToHex } from '../../../src/web_parts/panes/brand-kit/edit/hsv'
import { FIRST_SEED } from '../../first-seed'
import { seededRandom } from '../../seeded-random'
import { expectAccessible } from '../expect-accessible'
import { adminApp } from './admin-app'
import { openPane, reopenPane } from './open-pane'

test('a dropped guideline is generated into the kit, a colour is changed, and a proposal is confirmed', async () => {
  const { page, platform } = await adminApp()
  const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true })
  const palette = page.getByTestId('cortex-brand-kit-palette')
  await openPane(page, 'Brand Kit')

  // The drop is made inside the page, where File and DataTransfer exist. One file is accepted and
  // the other is named in an alert.
  await page.getByText('Drop your brand’s files here').evaluate((zone) => {
    const dataTransfer = new DataTransfer()
    dataTransfer.items.add(new File(['Positive: Moss #408040'], 'More colours.md'))
    dataTransfer.items.add(new File(['MZ'], 'setup.exe'))
    zone.dispatchEvent(new DragEvent('drop', { dataTransfer, bubbles: true, cancelable: true }))
  })
  await page.getByRole('alert').getByText('setup.exe').waitFor()
  await button('Remove More colours.md').waitFor()
  await button('Generate again').press('Enter')
  await palette.getByText('#408040').waitFor()
  await page.getByText('The brand kit is ready.').waitFor()
  await expectAccessible(page)

  await button('Edit').press('Enter')
  await button('Positive colour: #408040').press('Enter')
  // Moves the saturation from 50 to 60 percent. In #408040 the brightest channel is 128, and 128 ×
  // 0.4 is about 51, or 33 in hex, hence #338033 below.
  await page.getByRole('slider', { name: 'Saturation and brightness' }).press('Shift+ArrowRight')
  await page.keyboard.press('Escape')
  await page.getByRole('slider', { name: 'Hue' }).waitFor({ state: 'detached' })
  await expectAccessible(page)
  // Refuses one save only. The edit must outlast the refusal, so that the second press of Save
  // succeeds without entering the colour again.
  platform.faults.add({
    kind: 'refuse',
    status: 409,
    code: 'busy',
    method: 'PUT',
    path: '/api/desktop/cortex',
    times: 1,
  })
  await button('Save').press('Enter')
  await page.getByText("Couldn't save the change.").waitFor()
  await button('Save').press('Enter')
  await palette.getByText('#338033').waitFor()
  await button(/^Confirm ?: Open every report/).press('Enter')
  await page.getByText('Preference confirmed.').waitFor()

  await reopenPane(page, 'Brand Kit')
  await page.getByTestId('cortex-brand-kit-confirmed-list').getByText('Open every report').first().waitFor()
  // Exactly one colour carries the mark: the one changed above, not those that were generated.
  expect(await palette.getByText('Set by hand').count()).toBe(1)
  await button('Generate again').press('Enter')
  await page.getByText('positive color #338033').waitFor()

  // Chromium's own colour conversion agrees with the picker's.
  const random = seededRandom(FIRST_SEED)
  const colors = Array.from({ length: 200 }, () => ({ h: random() * 360, s: random(), v: random() }))
  const rendered = await page.evaluate(
    (all) =>
      all.map(({ h, s, v }) => {
        // HSV becomes HWB: whiteness is (1 − s) × v and blackness is 1 − v. With s and v both 0.5
        // that gives 25% and 50%.
        document.body.style.color = `hwb(${h} ${(1 - s) * v * 100}% ${(1 - v) * 100}%)`
        // The browser gives the colour back as rgb(), from which the numbers are taken.
        return document.body.style.color.match(/[\d.]+/g)?.map(Number) ?? []
      }),
    colors,
  )
  for (const [index, color] of colors.entries()) {
    const hex = hsvToHex(color)
    const channels = hex.match(/\w\w/g) ?? []
    // A channel that Chromium didn't give becomes NaN, which fails the comparison below. A
    // difference of 1 is allowed for rounding.
    const errors = channels.map((pair, at) => Math.abs(Number.parseInt(pair, 16) - Number(rendered[index]?.[at])))
    expect(Math.max(...errors), hex).toBeLessThanOrEqual(1)
  }
})
