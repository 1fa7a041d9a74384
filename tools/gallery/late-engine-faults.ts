// The large parts of the markdown pipeline load by themselves. On this page they can be made to come late, or not at all:
// the gallery's server looks for the choice among the cookies.

export const ENGINE_FAULTS = [
  { value: 'none', label: 'Engines load' },
  { value: 'slow', label: 'Engines are slow' },
  { value: 'failing', label: 'Engines fail' },
  { value: 'away', label: 'Engines are away' },
]

const ENGINE_COOKIE = 'late-engines'

export const faultIn = (cookies: string): string =>
  new RegExp(`(?:^|;\\s*)${ENGINE_COOKIE}=(\\w+)`).exec(cookies)?.[1] ?? 'none'

export const engineFault = (): string => faultIn(document.cookie)

/** What has loaded can't be taken back, so the page begins anew. */
export function chooseEngineFault(fault: string): void {
  // biome-ignore lint/suspicious/noDocumentCookie: the newer interface isn't there in each engine that runs this page.
  document.cookie = `${ENGINE_COOKIE}=${fault}; path=/; samesite=strict`
  location.reload()
}
