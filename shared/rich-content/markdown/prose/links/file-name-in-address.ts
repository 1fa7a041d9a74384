import { nullIfThrown } from '@quendal/kit/null-if-thrown'

/** The name of a file at the end of an address; nothing when the address ends in another word. */
export function fileNameInAddress(address: string): string | undefined {
  const last = URL.parse(address)?.pathname.split('/').at(-1) ?? ''
  const name = nullIfThrown(() => decodeURIComponent(last))
  return name && /\.[a-z\d]{1,8}$/i.test(name) ? name : undefined
}
