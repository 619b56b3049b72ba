import { useEffect } from 'react'
import { ScreenHeader } from '../shared/controls/screen-header'
import { ButtonsShown } from './buttons-shown'
import { ChoicesShown } from './choices-shown'
import { FacesShown } from './faces-shown'
import { FieldsShown } from './fields-shown'
import { ListsShown } from './lists-shown'
import { OverlaysShown } from './overlays-shown'
import { pretendStates } from './pretend-states'
import { StatesOfControls } from './states-of-controls'
import { StatesShown } from './states-shown'

const CHAPTERS = [
  { title: 'Every control in every state', Shown: StatesOfControls },
  { title: 'Buttons', Shown: ButtonsShown },
  { title: 'Fields', Shown: FieldsShown },
  { title: 'Choices', Shown: ChoicesShown },
  { title: 'Notices and states', Shown: StatesShown },
  { title: 'Rows and long lists', Shown: ListsShown },
  { title: 'Dialogs, menus and panels', Shown: OverlaysShown },
  { title: 'Faces, icons and words', Shown: FacesShown },
]

/** Every shared piece in every state: where a look is judged, and where to see whether a piece exists already. */
export function Gallery() {
  useEffect(pretendStates, [])
  return (
    <main className="mx-auto max-w-6xl pb-16">
      <ScreenHeader title="Gallery" />
      {CHAPTERS.map(({ title, Shown }) => (
        <section key={title} className="grid grid-cols-1 gap-6 border-divider border-t px-4 py-8 sm:px-8">
          <h2 className="type-title">{title}</h2>
          <Shown />
        </section>
      ))}
    </main>
  )
}
