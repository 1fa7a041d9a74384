const PARENT_CHECK_MS = 500

/** Closes and ends this process on a signal, and when whoever started it is gone, however that one ended. */
export function endWithParent(close: () => Promise<void>): void {
  let ending = false
  const end = () => {
    if (!ending) void close().then(() => process.exit(0))
    ending = true
  }
  for (const event of ['SIGINT', 'SIGTERM', 'SIGHUP', 'disconnect']) process.on(event, end)
  // No signal tells an orphan, but it is handed to another parent.
  const parent = process.ppid
  setInterval(() => process.ppid !== parent && end(), PARENT_CHECK_MS).unref()
}
