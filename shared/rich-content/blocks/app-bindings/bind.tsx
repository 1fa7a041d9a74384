// A binding stands for one member of the host's application. It looks for it when it is used, and says once what the
// reader does without it. Callers never look at the host themselves.

import { HostBoundary } from '@quendal/design-system/host-boundary'
import { useHostHook } from '@quendal/kit/host-hook'
import { SteadySuspense, useIsClient } from '@quendal/kit/lazy'
import { type ComponentType, type FunctionComponent, use, useState, useSyncExternalStore } from 'react'
import { awaitHostLoader, hostLoaderSuspense } from '../../host/loader'
import { warnHostMissing } from '../../host/missing'
import { hostStoreVersion, readHostCapability, subscribeHost } from '../../host/store'
import type { AppBindings, AppFunctions, AppPartProps } from './app-record'

type Callable = (...args: never[]) => unknown

const IS_HOOK = /^use[A-Z]/

/** The host's member; nothing when it has none, after a word in the console. */
function resolve(name: keyof AppBindings, sentence: string, quietWhen?: () => boolean): unknown {
  void awaitHostLoader()
  const member: unknown = readHostCapability('app')?.[name]
  if (member) return member
  if (!quietWhen?.()) warnHostMissing(`app.${name}`, sentence)
  return undefined
}

const toldFailures = new WeakSet<Callable>()

/**
 * What the host's function throws would take down the component that asks it while it draws. It is told once, since
 * many draws ask. A promise that the host rejects is the caller's to handle.
 */
function callOrFallBack(name: string, own: Callable | undefined, fallback: Callable, args: never[]): unknown {
  try {
    if (own) return own(...args)
  } catch (error) {
    if (own && !toldFailures.has(own)) {
      toldFailures.add(own)
      console.error(
        `[@quendal/rich-content] The host's "app.${name}" threw, and counts as missing for this call.`,
        error,
      )
    }
  }
  return fallback(...args)
}

/**
 * A hook is chosen once for each component, any other function at each call. `sentence` says what follows from the
 * host's lack of it, unless `quietWhen` answers true.
 */
export function bindHostHook<Name extends keyof AppFunctions>(
  name: Name,
  fallback: AppFunctions[Name],
  sentence: string,
  quietWhen?: () => boolean,
): AppFunctions[Name] {
  const now = () => resolve(name, sentence, quietWhen) as AppFunctions[Name] | undefined
  const bound = IS_HOOK.test(name)
    ? (...args: never[]) => (useHostHook(now, fallback) as Callable)(...args)
    : (...args: never[]) => callOrFallBack(name, now() as Callable | undefined, fallback as Callable, args)
  return bound as AppFunctions[Name]
}

/** Where a server draws, nothing of the host is drawn before its loader has settled. */
function useHostInServerMarkup(): void {
  const isClient = useIsClient()
  const [pending] = useState(() => (isClient ? undefined : hostLoaderSuspense()))
  if (pending) use(pending)
}

/** The host's component, also when it is registered later, else the fallback; without one, nothing is drawn. */
export function bindHostComponent<Name extends keyof AppPartProps>(
  name: Name,
  Fallback: ComponentType<AppPartProps[Name]> | undefined,
  sentence: string,
  quietWhen?: () => boolean,
): FunctionComponent<AppPartProps[Name]> {
  function Chosen(props: AppPartProps[Name]) {
    useHostInServerMarkup()
    useSyncExternalStore(subscribeHost, hostStoreVersion, () => 0)
    const Host = resolve(name, sentence, quietWhen) as ComponentType<AppPartProps[Name]> | undefined
    const own = Fallback ? <Fallback {...props} /> : null
    if (!Host) return own
    return (
      <HostBoundary what={name} part={Host} fallback={own}>
        <Host {...props} />
      </HostBoundary>
    )
  }
  function HostBound(props: AppPartProps[Name]) {
    return (
      <SteadySuspense fallback={Fallback ? <Fallback {...props} /> : null}>
        <Chosen {...props} />
      </SteadySuspense>
    )
  }
  HostBound.displayName = `HostBound(${name})`
  return HostBound
}

/** Loads the code of a binding ahead of use, when the host offers that. */
export function preloadAppBinding(name: keyof AppBindings): void {
  void awaitHostLoader()
  const member = readHostCapability('app')?.[name] as { preload?(): unknown } | undefined
  // What fails now fails again when it is drawn, and is told then.
  Promise.try(() => member?.preload?.()).catch(() => {})
}

/** Whether the host has this member. It follows the host. */
export function useHasAppBinding(name: keyof AppBindings): boolean {
  void awaitHostLoader()
  const has = () => readHostCapability('app')?.[name] != null
  return useSyncExternalStore(subscribeHost, has, has)
}
