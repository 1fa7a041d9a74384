/*
 * Finds a package's form, name and version from its content: a Debian archive is asked through
 * `dpkg-deb`, and anything else must be a shell script with both facts near its start.
 */
import { execFile } from 'node:child_process'
import { closeSync, openSync, readSync } from 'node:fs'
import { resolve } from 'node:path'
import { promisify } from 'node:util'
import type { PackageForm } from './release'

/** What a package says of itself, whatever its file is called. */
interface PackageFacts {
  readonly form: PackageForm
  readonly name: string
  readonly version: string
}

const HEAD_BYTES = 1024

/** Null for a file that is neither of the two forms. */
export async function readPackage(file: string): Promise<PackageFacts | null> {
  // Absolute, so that a name such as `-x.deb` cannot reach `dpkg-deb` as an option.
  return headOf(file).startsWith('!<arch>\ndebian-binary') ? readDeb(resolve(file)) : readOneFile(file)
}

/** Null for any other file. */
export function readOneFile(file: string): PackageFacts | null {
  const head = headOf(file)
  // The whole line, closing quote included, must lie within the first 1024 bytes.
  const field = (name: string) => new RegExp(`^${name}='(.+)'$`, 'm').exec(head)?.[1]
  const [name, version] = [field('name'), field('version')]
  return head.startsWith('#!/bin/sh\n') && name && version ? { form: 'one-file', name, version } : null
}

function headOf(file: string): string {
  const head = Buffer.alloc(HEAD_BYTES)
  const descriptor = openSync(file, 'r')
  try {
    // Decodes only the bytes read, so a short file brings no zeros from the buffer.
    return head.toString('utf8', 0, readSync(descriptor, head))
  } finally {
    closeSync(descriptor)
  }
}

async function readDeb(file: string): Promise<PackageFacts> {
  const { stdout } = await promisify(execFile)('dpkg-deb', ['--field', file, 'Package', 'Version'])
  // A field that is absent becomes empty text, while a failing `dpkg-deb` rejects.
  const field = (name: string) => new RegExp(`^${name}: (.+)$`, 'm').exec(stdout)?.[1] ?? ''
  return { form: 'deb', name: field('Package'), version: field('Version') }
}
