const DOTS = ['loading-pulse-1', 'loading-pulse-2', 'loading-pulse-3']

export function OrvekMiniLoader() {
  return (
    <div aria-busy="true" className="flex items-center justify-center gap-3">
      {DOTS.map((pulse) => (
        // The dark theme's primary is the pale one; its foreground would be lost on the page.
        <span key={pulse} className={`${pulse} size-2 shrink-0 rounded-full bg-primary`} />
      ))}
      <span className="text-muted-foreground text-sm">Initializing Orvek...</span>
    </div>
  )
}
