/** Stands in the place of a part while its code loads. */
export const PaneFallback = ({ label = 'Loading…' }: { label?: string }) => (
  <p className="px-3 py-2 text-footnote text-muted-foreground italic">{label}</p>
)
