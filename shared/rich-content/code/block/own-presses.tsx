import type { ReactNode } from 'react'

/** Keeps the presses on what is inside from the header around, which folds the code. */
export function OwnPresses({ children }: { children: ReactNode }) {
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: It offers nothing to press itself.
    // biome-ignore lint/a11y/useKeyWithClickEvents: The same.
    <span className="inline-flex" onClick={(event) => event.stopPropagation()}>
      {children}
    </span>
  )
}
