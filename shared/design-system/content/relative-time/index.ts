export { useHydratedNow, useHydrationSafeText, useRelativeTimeText, useToday } from './hooks'
export { RelativeTime, type RelativeTimeProps } from './relative-time'
