// Code of the page around may throw. Then only the part that it was asked for is missing, and the error is reported
// once.
import { HostBoundary } from '@quendal/design-system/host-boundary'
import type { ReactNode } from 'react'

const told = new WeakSet<object>()

/** What the host's function answers; nothing when there is none, or when it throws. */
export function fromHost<Args extends readonly unknown[], Answer>(
  name: string,
  ask: ((...args: Args) => Answer) | null | undefined,
  ...args: Args
): Answer | undefined {
  try {
    return ask?.(...args)
  } catch (failure) {
    if (ask && !told.has(ask)) {
      told.add(ask)
      console.error(`[kind-directives] the host's ${name} threw`, failure)
    }
    return undefined
  }
}

interface HostPartProps<Props> {
  /** The name of the host's function. */
  name: string
  draw: ((props: Props) => ReactNode) | undefined
  props: Props
  fallback?: ReactNode
}

const Drawn = <Props,>({ draw, props }: { draw: (props: Props) => ReactNode; props: Props }) => draw(props)

/** What the host's function draws; the fallback when there is none, or when it throws. */
export function HostPart<Props>({ name, draw, props, fallback }: HostPartProps<Props>) {
  if (!draw) return fallback
  return (
    <HostBoundary what={name} part={draw} fallback={fallback}>
      <Drawn draw={draw} props={props} />
    </HostBoundary>
  )
}
