/*
 * Renders the links with an address one week ahead of the page: it says 2026-03-16 and the prop
 * 2026-03-09, so the later link must lead to 2026-03-23 and keep the layout.
 */
import { render, screen } from '@testing-library/react'
import { expect, test } from 'vitest'
import { WebLocationProvider } from '../../../../renderer/shared/web/web-location'
import { WeekLinks } from './workload-top-row'

test('a second quick press goes on from the week that was asked for, not from the one that still shows', () => {
  render(
    <WebLocationProvider pathname="/spaces/s" search="layout=people&weekStart=2026-03-16" navigate={() => {}}>
      <WeekLinks weekStart="2026-03-09" />
    </WebLocationProvider>,
  )
  const later = screen.getByRole('link', { name: 'Later weeks' })
  expect(later.getAttribute('href')).toBe('/spaces/s?layout=people&weekStart=2026-03-23')
})
