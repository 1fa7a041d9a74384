export { useHydratedNow, useHydrationSafeText, useRelativeTimeText } from './hooks'
export { RelativeTime, type RelativeTimeProps } from './relative-time'
