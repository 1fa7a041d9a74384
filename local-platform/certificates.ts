import { KeyObject } from 'node:crypto'
import { readFile, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { LOCAL_APEX, type LocalTrust } from '@quendal/settings'
import { LOCAL_FOLDER } from '../tools/project'
import { DISTANT_HOST, FOREIGN_HOST, HOST_LABELS, hostName } from './hosts'
import { fingerprint, makeFolderOnce } from './made-once'

// The browser engine accepts no wildcard, so every host stands here by its full name too.
const NAMES = [...HOST_LABELS.map(hostName), LOCAL_APEX, hostName('*'), FOREIGN_HOST, DISTANT_HOST]
const FOLDER = join(LOCAL_FOLDER, 'certificates', fingerprint(NAMES))
const DAY_MS = 86_400_000

/** For `curl --cacert`, or to import into a browser. It exists once `localTrust()` has answered. */
export const AUTHORITY_FILE = join(FOLDER, 'authority.pem')

/** The authority's own key is never kept: whoever trusts it trusts this one certificate and can be shown no other. */
export async function issueCertificates(folder: string): Promise<void> {
  // Loaded late, since only the very first start needs them. The library asks for the polyfill.
  await import('reflect-metadata')
  const x509 = await import('@peculiar/x509')
  const signingAlgorithm = { name: 'ECDSA', namedCurve: 'P-256', hash: 'SHA-256' }
  const newKeys = () => crypto.subtle.generateKey(signingAlgorithm, true, ['sign', 'verify'])
  const [authorityKeys, serverKeys] = await Promise.all([newKeys(), newKeys()])
  const common = {
    signingAlgorithm,
    notBefore: new Date(Date.now() - DAY_MS),
    notAfter: new Date(Date.now() + 3650 * DAY_MS),
  }
  const authority = await x509.X509CertificateGenerator.createSelfSigned({
    ...common,
    name: 'CN=Orvek local platform authority',
    keys: authorityKeys,
    extensions: [
      new x509.BasicConstraintsExtension(true, 0, true),
      new x509.KeyUsagesExtension(x509.KeyUsageFlags.keyCertSign, true),
      await x509.SubjectKeyIdentifierExtension.create(authorityKeys.publicKey),
    ],
  })
  const server = await x509.X509CertificateGenerator.create({
    ...common,
    subject: `CN=${LOCAL_APEX}`,
    issuer: authority.subject,
    publicKey: serverKeys.publicKey,
    signingKey: authorityKeys.privateKey,
    extensions: [
      new x509.KeyUsagesExtension(x509.KeyUsageFlags.digitalSignature, true),
      new x509.ExtendedKeyUsageExtension([x509.ExtendedKeyUsage.serverAuth]),
      new x509.SubjectAlternativeNameExtension(NAMES.map((value) => ({ type: 'dns' as const, value }))),
      await x509.AuthorityKeyIdentifierExtension.create(authorityKeys.publicKey),
    ],
  })
  const key = KeyObject.from(serverKeys.privateKey).export({ type: 'pkcs8', format: 'pem' })
  await writeFile(join(folder, 'authority.pem'), `${authority.toString('pem')}\n`)
  await writeFile(join(folder, 'server.pem'), `${server.toString('pem')}\n`)
  await writeFile(join(folder, 'server.key'), key, { mode: 0o600 })
}

async function read(file: string): Promise<string> {
  await makeFolderOnce(FOLDER, issueCertificates)
  return readFile(join(FOLDER, file), 'utf8')
}

/** What a client needs to trust every local platform of this work tree. Made on first use. */
export async function localTrust(): Promise<LocalTrust> {
  return { authority: await read('authority.pem'), certificate: await read('server.pem') }
}

export async function serverCredentials(): Promise<{ cert: string; key: string }> {
  return { cert: await read('server.pem'), key: await read('server.key') }
}
