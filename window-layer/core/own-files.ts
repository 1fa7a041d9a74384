import { existsSync, realpathSync, statSync } from 'node:fs'
import { extname, resolve, sep } from 'node:path'
import { fileURLToPath } from 'node:url'
import type { OwnFiles, Page, Unlisten } from '../port'
import { isOwnAddress, type OwnFileVerdict, toPortAddress } from '../wire'

const CONTENT_TYPES: Readonly<Record<string, string>> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.mjs': 'text/javascript; charset=utf-8',
  '.css': 'text/css; charset=utf-8',
  '.txt': 'text/plain; charset=utf-8',
  '.json': 'application/json',
  '.map': 'application/json',
  '.wasm': 'application/wasm',
  '.pdf': 'application/pdf',
  '.svg': 'image/svg+xml',
  '.png': 'image/png',
  '.jpg': 'image/jpeg',
  '.jpeg': 'image/jpeg',
  '.gif': 'image/gif',
  '.webp': 'image/webp',
  '.avif': 'image/avif',
  '.ico': 'image/x-icon',
  '.woff': 'font/woff',
  '.woff2': 'font/woff2',
  '.ttf': 'font/ttf',
  '.otf': 'font/otf',
}

interface AllowedFolder {
  readonly folder: string
  readonly contentPolicy: string | undefined
}

const isInside = (folder: string, file: string) => file.startsWith(folder + sep)

function fileOf(address: string): string | null {
  if (!isOwnAddress(address)) return null
  try {
    const file = resolve(fileURLToPath(toPortAddress(address)))
    return file.includes('\0') ? null : file
  } catch {
    // An escaped slash or a broken escape names no file.
    return null
  }
}

export class CoreOwnFiles implements OwnFiles {
  readonly #allowed = new Set<AllowedFolder>()
  #hook: Parameters<OwnFiles['intercept']>[0] = null

  allow(folder: string, options?: { readonly contentPolicy?: string }): Unlisten {
    const entry = { folder: resolve(folder), contentPolicy: options?.contentPolicy }
    this.#allowed.add(entry)
    return () => void this.#allowed.delete(entry)
  }

  intercept(hook: Parameters<OwnFiles['intercept']>[0]): void {
    this.#hook = hook
  }

  async answer(address: string, page: Page | null): Promise<OwnFileVerdict> {
    const asked = fileOf(address)
    const allowed = asked === null ? undefined : this.#innermostFolder(asked)
    if (asked === null || !allowed) return { error: 'ERR_ACCESS_DENIED' }
    // A symbolic link must not lead out of the folder.
    if (existsSync(asked) && !isInside(realpathSync(allowed.folder), realpathSync(asked))) {
      return { error: 'ERR_ACCESS_DENIED' }
    }
    const answer = (await this.#hook?.({ file: asked, page })) ?? { file: asked }
    if ('status' in answer) return answer
    if (!existsSync(answer.file) || !statSync(answer.file).isFile()) return { error: 'ERR_FILE_NOT_FOUND' }
    const headers = {
      'Content-Type': CONTENT_TYPES[extname(asked).toLowerCase()] ?? 'application/octet-stream',
      ...(allowed.contentPolicy !== undefined && { 'Content-Security-Policy': allowed.contentPolicy }),
    }
    return { file: answer.file, headers }
  }

  #innermostFolder(file: string): AllowedFolder | undefined {
    const around = [...this.#allowed].filter(({ folder }) => isInside(folder, file))
    return around.sort((one, other) => one.folder.length - other.folder.length).at(-1)
  }
}
