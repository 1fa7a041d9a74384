/** Whether the browser says that it has no network. Node gives no such answer, so there it is always false. */
export function isOffline(): boolean {
  const { navigator } = globalThis as { navigator?: object }
  return navigator !== undefined && 'onLine' in navigator && navigator.onLine === false
}
