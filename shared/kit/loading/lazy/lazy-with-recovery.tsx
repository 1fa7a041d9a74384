import { type ComponentType, useState } from 'react'
import { LazyPart } from './lazy-part'

/** React's `lazy`, but a chunk that fails to arrive leaves a gap, or what `missing` draws, until a later retry fills it. It needs a `Suspense`. */
export function lazyWithRecovery<Props extends object>(
  loader: () => Promise<{ default: ComponentType<Props> }>,
  { missing }: { readonly missing?: ComponentType<NoInfer<Props>> } = {},
): ComponentType<Props> {
  const part = new LazyPart(async () => (await loader()).default, missing)
  return function Lazy(props) {
    // Chosen once for each instance: another component in this place would lose its state.
    const [Component] = useState(() => part.component)
    return <Component {...props} />
  }
}
