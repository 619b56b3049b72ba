/*
 * Reads the notes on unfinished uploads once per person, and shows those for the current workspace
 * in a notice. Dismissing removes them from the state at once and then tells the bridge.
 */
import { useEffect, useState } from 'react'
import type { FileUploadNote } from '../../bridge/cortex/file-upload-note'
import { Button } from '../shared/controls/button'
import { NoticeBox } from '../shared/kept-text/notice-box'

const COPY = {
  title: (count: number) => (count === 1 ? 'A file may not have been added' : `${count} files may not have been added`),
  text: (names: string) =>
    `Vemra was still adding ${names} when it closed or you signed out. Look for what is missing, and add it again.`,
  done: 'OK',
}

/** The files whose upload a quit, a crash or a sign-out has cut off, for the person who was adding them. */
export function useCutOffUploads(userId: string, workspace: string | null) {
  const [files, setFiles] = useState<readonly FileUploadNote[]>([])
  // biome-ignore lint/correctness/useExhaustiveDependencies: each person has their own.
  useEffect(() => {
    // An answer that arrives after a change of person is dropped, or it would show one person's
    // files to another.
    let isCurrent = true
    vemra.cortex.cutOffUploads().then(
      (found) => isCurrent && setFiles(found),
      (error) => console.error('cortex.cut_off_uploads_unread', error),
    )
    return () => {
      isCurrent = false
      setFiles([])
    }
  }, [userId])

  // Filtered on render, so a change of workspace needs no new read.
  const here = files.filter(({ workspaceId }) => workspaceId === '' || workspaceId === workspace)
  // Ends only the notes on show. Those of other workspaces stay until the person goes there.
  function dismiss() {
    const ids = new Set(here.map(({ uploadId }) => uploadId))
    setFiles(files.filter(({ uploadId }) => !ids.has(uploadId)))
    vemra.cortex.uploadsEnded([...ids]).catch((error) => console.error('cortex.uploads_not_dismissed', error))
  }
  return { files: here, dismiss }
}

export function CutOffUploads({ files, dismiss }: ReturnType<typeof useCutOffUploads>) {
  // Two files read as “a” and “b”. The caller should pass at least one, since an empty list would
  // give a title with "0 files".
  const names = new Intl.ListFormat('en').format(files.map(({ fileName }) => `“${fileName}”`))
  return (
    <NoticeBox
      title={COPY.title(files.length)}
      text={COPY.text(names)}
      controls={
        <Button variant="secondary" size="small" onClick={dismiss}>
          {COPY.done}
        </Button>
      }
    />
  )
}
