export { useHydratedNow, useHydrationSafeText, useOwnZone, useRelativeTimeText, useToday } from './hooks'
export { RelativeTime, type RelativeTimeProps } from './relative-time'
