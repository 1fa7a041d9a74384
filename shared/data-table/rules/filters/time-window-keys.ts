// The keys stand in saved views and in page addresses, so they stay as they are.

export const TIME_WINDOW_CHOICES = [
  { value: 'all', label: 'All time', group: 'all' },
  { value: '1m', label: 'Last minute', group: 'recent' },
  { value: '15m', label: 'Last 15 minutes', group: 'recent' },
  { value: '30m', label: 'Last 30 minutes', group: 'recent' },
  { value: '1h', label: 'Last hour', group: 'recent' },
  { value: '2h', label: 'Last 2 hours', group: 'recent' },
  { value: '6h', label: 'Last 6 hours', group: 'recent' },
  { value: '12h', label: 'Last 12 hours', group: 'recent' },
  { value: '24h', label: 'Last 24 hours', group: 'recent' },
  { value: '7d', label: 'Last 7 days', group: 'recent' },
  { value: '30d', label: 'Last 30 days', group: 'recent' },
  { value: '60d', label: 'Last 60 days', group: 'recent' },
  { value: '90d', label: 'Last 90 days', group: 'recent' },
  { value: '365d', label: 'Last 365 days', group: 'recent' },
  { value: 'today', label: 'Today', group: 'calendar' },
  { value: 'yesterday', label: 'Yesterday', group: 'calendar' },
  { value: 'this_week', label: 'This week', group: 'calendar' },
  { value: 'this_month', label: 'This month', group: 'calendar' },
  { value: 'this_year', label: 'This year', group: 'calendar' },
  { value: 'older_1m', label: 'Older than 1 minute', group: 'older' },
  { value: 'older_15m', label: 'Older than 15 minutes', group: 'older' },
  { value: 'older_30m', label: 'Older than 30 minutes', group: 'older' },
  { value: 'older_1h', label: 'Older than 1 hour', group: 'older' },
  { value: 'older_2h', label: 'Older than 2 hours', group: 'older' },
  { value: 'older_6h', label: 'Older than 6 hours', group: 'older' },
  { value: 'older_12h', label: 'Older than 12 hours', group: 'older' },
  { value: 'older_24h', label: 'Older than 24 hours', group: 'older' },
  { value: 'older_7d', label: 'Older than 7 days', group: 'older' },
  { value: 'older_30d', label: 'Older than 30 days', group: 'older' },
  { value: 'older_60d', label: 'Older than 60 days', group: 'older' },
  { value: 'older_90d', label: 'Older than 90 days', group: 'older' },
  { value: 'older_365d', label: 'Older than 365 days', group: 'older' },
  { value: 'older_today', label: 'Before today', group: 'older' },
  { value: 'older_this_week', label: 'Before this week', group: 'older' },
  { value: 'older_this_month', label: 'Before this month', group: 'older' },
  { value: 'older_this_year', label: 'Before this year', group: 'older' },
] as const

/**
 * The union comes from the list itself, through its `as const`; without that, it would widen to
 * `string`, and a mistyped key would compile.
 */
export type TimeWindowKey = (typeof TIME_WINDOW_CHOICES)[number]['value']
/**
 * Derived in the same way, so a new group name in the list becomes part of the type at once.
 */
export type TimeWindowGroup = (typeof TIME_WINDOW_CHOICES)[number]['group']

/**
 * The same keys at run time, in the order of the choices. Stored date filters are checked against
 * this list, so taking a key away makes every saved filter that uses it fail as a whole. A new key
 * also needs a length or a calendar name in time-windows.ts, where "older_7d" is looked up as "7d"
 * once its prefix is cut. A key found in neither place gets no bounds and would act like "all";
 * the tests for time windows notice that, and they also expect exactly 36 keys.
 */
export const TIME_WINDOW_KEYS: readonly TimeWindowKey[] = TIME_WINDOW_CHOICES.map(({ value }) => value)
