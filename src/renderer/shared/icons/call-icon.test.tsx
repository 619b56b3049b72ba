/*
 * Checks that a name outside the table still renders an svg with the caller's class and its
 * `data-icon`, but without shapes.
 */
import { render } from '@testing-library/react'
import { expect, test } from 'vitest'
import { CallIcon } from './call-icon'

test('an unknown name renders an empty icon', () => {
  const { container } = render(<CallIcon name={'unheard-of' as never} className="size-4" />)
  const icon = container.querySelector('svg.size-4[data-icon="unheard-of"][aria-hidden="true"]')
  expect(icon?.childElementCount).toBe(0)
})
