/*
 * Checks that color codes survive the conversion to HSV and back, and that the picker keeps its
 * hue when driven by keys.
 */
import { render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, test, vi } from 'vitest'
import { ColorPicker } from './color-picker'
import { hexToHsv, hsvToHex } from './hsv'

test('codes from all over the colour cube survive both conversions', () => {
  const changed: string[] = []
  // A prime step meets every value of every channel.
  for (let value = 0xff_ff_ff; value >= 0; value -= 251) {
    // Padded and in upper case to match what `hsvToHex` returns: 255 becomes `#0000FF`.
    const hex = `#${value.toString(16).padStart(6, '0').toUpperCase()}`
    const hsv = hexToHsv(hex)
    if (!hsv || hsvToHex(hsv) !== hex) changed.push(hex)
  }
  expect(changed).toEqual([])
})

// Eleven steps of 0.1 cross the full range, with the last one clamped. White has no hue, so blue
// can come back only from the picker's own state.
test('the hue survives a trip through white', async () => {
  const onChange = vi.fn()
  render(<ColorPicker value="#0000FF" onChange={onChange} />)
  screen.getByRole('slider', { name: 'Saturation and brightness' }).focus()
  await userEvent.keyboard('{Shift>}{ArrowLeft>11/}')
  expect(onChange).toHaveBeenLastCalledWith('#FFFFFF')
  await userEvent.keyboard('{Shift>}{ArrowRight>11/}')
  expect(onChange).toHaveBeenLastCalledWith('#0000FF')
})
