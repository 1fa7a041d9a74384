import { pageWindow } from '@quendal/kit/page-window'

interface LazyModule<Module> {
  readonly loaded: Module | undefined
  /** Callers share the load under way. A failed one is forgotten, so the next caller tries again. */
  load(): Promise<Module>
  /** Starts the load ahead of need, in pages only. */
  warm(): void
}

export function lazyModule<Module>(fetchModule: () => Promise<Module>): LazyModule<Module> {
  let loaded: Module | undefined
  let loading: Promise<Module> | undefined
  function load() {
    loading ??= fetchModule().then(
      (module) => (loaded = module),
      (failure) => {
        loading = undefined
        throw failure
      },
    )
    return loading
  }
  return {
    get loaded() {
      return loaded
    },
    load,
    warm() {
      // Whoever needs the module loads it again and is told what failed.
      if (pageWindow()) load().catch(() => {})
    },
  }
}

type Body = (...args: never[]) => Promise<unknown>
type BodyName<Module> = { [Name in keyof Module]: Module[Name] extends Body ? Name : never }[keyof Module]

interface DoorMaker<Module> {
  <Name extends BodyName<Module>>(name: Name): Module[Name]
  warm(): void
}

/** Makes stand-ins for a module's async functions. The first call of any of them loads the module. */
export function bodiesOnFirstCall<Module>(fetchModule: () => Promise<Module>): DoorMaker<Module> {
  const bodies = lazyModule(fetchModule)
  function maker<Name extends BodyName<Module>>(name: Name) {
    const door: Body = (...args) => {
      const run = (module: Module) => (module[name] as Body)(...args)
      return bodies.loaded ? run(bodies.loaded) : bodies.load().then(run)
    }
    return door as Module[Name]
  }
  return Object.assign(maker, { warm: bodies.warm })
}
