export const APP_BOOTED_FLAG = '__ORVEK_APP_BOOTED__'

const flags = globalThis as { [APP_BOOTED_FLAG]?: boolean }

/** Each page calls this after its first draw. From then on a part that fails to load costs only its own place. */
export function markAppBooted(): void {
  flags[APP_BOOTED_FLAG] = true
}

export function isAppBooted(): boolean {
  return flags[APP_BOOTED_FLAG] === true
}
