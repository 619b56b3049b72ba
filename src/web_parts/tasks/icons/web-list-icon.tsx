import { WebPartRoot } from '../../kit/web-part-root'
import { ListIcon, type ListIconProps } from './list-icon'

/** The title of the header, with the list's icon. It lies directly in the host's row. */
export function WebListIcon(props: ListIconProps) {
  return (
    <WebPartRoot className="contents">
      <ListIcon key={props.listId} {...props} />
    </WebPartRoot>
  )
}
