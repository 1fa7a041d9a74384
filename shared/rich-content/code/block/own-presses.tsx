import type { PointerEvent, ReactNode } from 'react'

interface OwnPressesProps {
  children: ReactNode
  onPointerDownCapture?(event: PointerEvent): void
}

/** Keeps the presses on what is inside from the header around, which folds the code. */
export function OwnPresses({ children, onPointerDownCapture }: OwnPressesProps) {
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: It offers nothing to press itself.
    // biome-ignore lint/a11y/useKeyWithClickEvents: The same.
    <span
      className="inline-flex"
      onPointerDownCapture={onPointerDownCapture}
      onClick={(event) => event.stopPropagation()}
    >
      {children}
    </span>
  )
}
