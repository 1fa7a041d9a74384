import { type ComponentType, type FunctionComponent, useState } from 'react'
import { LazyPart } from './lazy-part'
import { SteadySuspense } from './steady-suspense'
import { useIsClient } from './use-is-client'

interface ClientLazyOptions<Props> {
  /** Drawn while the part loads. */
  readonly loading?: ComponentType
  /** The same, given the part's props; it wins over `loading`. */
  readonly placeholder?: ComponentType<Props>
  /** Drawn while the part's code can't be had. Without it the place stays empty until a retry succeeds. */
  readonly missing?: ComponentType<Props>
  /** False leaves the waiting to a `Suspense` further up. */
  readonly boundary?: boolean
}

export interface ClientLazy<Props> extends FunctionComponent<Props> {
  /** Starts the load before the first draw. It rejects when the load fails; the next call loads again. */
  preload(): Promise<void>
  isLoaded(): boolean
}

/** A lazily loaded component that brings its own loading boundary and recovers as `lazyWithRecovery` does. */
export function clientLazy<Props extends object>(
  loader: () => Promise<ComponentType<Props> | { default: ComponentType<Props> }>,
  { loading: Loading, placeholder: Placeholder, missing, boundary = true }: ClientLazyOptions<NoInfer<Props>> = {},
): ClientLazy<Props> {
  const part = new LazyPart(async () => {
    const loaded = await loader()
    return 'default' in loaded ? loaded.default : loaded
  }, missing)

  function Lazy(props: Props) {
    const isClient = useIsClient()
    const [{ Component, direct }] = useState(() => ({ Component: part.component, direct: part.loaded !== undefined }))
    const waiting = Placeholder ? <Placeholder {...props} /> : Loading ? <Loading /> : null
    if (!isClient) return waiting
    const drawn = <Component {...props} />
    return direct || !boundary ? drawn : <SteadySuspense fallback={waiting}>{drawn}</SteadySuspense>
  }

  return Object.assign(Lazy, {
    preload: async () => void (await part.load()),
    isLoaded: () => part.loaded !== undefined,
  })
}
