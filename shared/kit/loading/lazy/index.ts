export { type ClientLazy, clientLazy } from './client-lazy'
export { lazyWithRecovery } from './lazy-with-recovery'
export { SteadySuspense } from './steady-suspense'
export { useIsClient } from './use-is-client'
