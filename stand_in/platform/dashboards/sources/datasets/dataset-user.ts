import { type BoardSource, bound, failed } from '../../board-source'
import { ATTACHED_FILES } from '../../files/attached-files'
import { cutToDates } from '../../tabular-answer'

/** `file` names one of the attached files. A board of the web app has just the one. */
export const SOURCE: BoardSource = {
  id: 'dataset.user',
  read(read) {
    const { file } = read.params
    const create = typeof file === 'string' && Object.hasOwn(ATTACHED_FILES, file) ? ATTACHED_FILES[file] : null
    return create ? bound(cutToDates(create(read.state), read)) : failed('No file is attached to this board.')
  },
}
