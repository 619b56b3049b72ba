/** An error message beside the strip, which is too narrow to hold text. */
export function StripMessage({ children }: { children: string }) {
  return (
    <p
      role="alert"
      className="absolute bottom-14 left-full z-20 ml-2 w-64 rounded-menu border border-border bg-elevated p-3 text-pretty text-destructive shadow-float"
    >
      {children}
    </p>
  )
}
