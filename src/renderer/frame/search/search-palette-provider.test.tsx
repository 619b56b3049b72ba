import { fireEvent, render, screen } from '@testing-library/react'
import { expect, test } from 'vitest'
import { fakeBridge } from '../../../../tests/fake-bridge'
import { SearchPaletteProvider, useSearchPalette } from './search-palette-provider'

function Search() {
  const { isOpen, open } = useSearchPalette()
  return (
    <button type="button" onClick={open}>
      {isOpen ? 'open' : 'closed'}
    </button>
  )
}

test('the search has closed before the window goes to what main shows, or a name behind it would be lost', async () => {
  const bridge = fakeBridge()
  render(
    <SearchPaletteProvider>
      <Search />
    </SearchPaletteProvider>,
  )
  const search = screen.getByRole('button')
  fireEvent.click(search)
  const seen = [search.textContent]
  vemra.app.onSettingsRequest(() => seen.push(search.textContent))
  await bridge.emit('app.onSettingsRequest')
  expect(seen).toEqual(['open', 'closed'])
})
