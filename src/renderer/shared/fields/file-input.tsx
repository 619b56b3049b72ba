import type { ComponentProps } from 'react'

type FileInputProps = Omit<ComponentProps<'input'>, 'type' | 'onChange'> & { readonly onFiles: (files: File[]) => void }

/** Opens the system's file picker. Usually `hidden`, and clicked through its `ref`. */
export function FileInput({ onFiles, ...input }: FileInputProps) {
  return (
    <input
      {...input}
      type="file"
      onChange={({ target }) => {
        const files = [...(target.files ?? [])]
        target.value = '' // Or choosing the same file again would be no change.
        onFiles(files)
      }}
    />
  )
}
