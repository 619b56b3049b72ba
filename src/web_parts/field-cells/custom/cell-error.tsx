/** Why a value wasn't taken, or can't be read. */
export function CellError({ message }: { readonly message: string }) {
  return (
    <span role="alert" className="block text-destructive type-caption">
      {message}
    </span>
  )
}
