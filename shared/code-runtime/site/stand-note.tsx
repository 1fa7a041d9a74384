/** Words in place of what can't be drawn. */
export function StandNote({ children }: { children: string }) {
  return (
    <span
      data-orvek-stand=""
      className="inline-block rounded-control border border-dashed border-border px-2 py-1 text-footnote text-muted-foreground wrap-anywhere"
    >
      {children}
    </span>
  )
}
