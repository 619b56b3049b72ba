import { useState } from 'react'
import { Specimen } from '../../../renderer/shared/gallery/specimen'
import { WebPartRoot } from '../../kit/web-part-root'
import { FieldCell } from '../field-cell'

export const TITLE = 'Custom field cells'

export function Section() {
  const [value, setValue] = useState<unknown>(null)
  const field = { id: 'approved', name: 'Approved', type: 'checkbox', config: {} }
  return (
    <WebPartRoot className="grid grid-cols-1 gap-8">
      <Specimen title="Checkbox">
        <FieldCell field={field} value={value} onChange={setValue} />
      </Specimen>
    </WebPartRoot>
  )
}
