import { wordList } from '../../texts/text-patterns'

const IN_CAPITALS = `
  api ui ux id qr ssr csr ssg isr spa pwa sdk cli tty repl ci cd cpu gpu ram rom ssd hdd kpi sla slo sli dom url uri
  http https html css json yaml yml toml csv pdf tsv jpg jpeg png gif heic heif bmp tiff ico xml sql db rest ip dns
  dhcp nat tcp udp icmp ttl lan wan vlan cdn ftp ssh tls ssl jwt jws jwe hmac rsa ecdsa aes pbkdf2 totp hotp mfa 2fa
  csrf xss ssrf rce mitm csp cors pii phi gdpr ccpa hipaa rfc etl elt olap oltp bi utc gmt pst pdt pt
  CIC AGR AGER DD TS TM`

/** Each is found by its lower-case form without dots. */
const AS_WRITTEN = `
  APIs IDs SDKs CPUs GPUs SSDs HDDs KPIs SLAs SLOs SLIs URLs URIs WebP DBs NoSQL GraphQL gRPC RESTful WebSocket
  WebSockets WebRTC IPv4 IPv6 Argon2 DoS DDoS PostgreSQL Postgres MySQL SQLite Redis Docker Kubernetes Helm macOS iOS
  iPadOS watchOS tvOS Windows Linux Ubuntu GitHub GitLab Bitbucket

  scrypt or and the of in to with as by for on at up a an is are was were be but nor so yet per via aka

  e.g. i.e. etc. vs. v.

  JavaScript ECMAScript TypeScript JSX TSX Node.js Deno Bun React Next.js npm pnpm Yarn ESLint Prettier webpack Vite
  Rollup Supabase`

function titleWords(): Record<string, string> {
  return Object.fromEntries([
    ...wordList(IN_CAPITALS).map((word) => [word, word.toUpperCase()]),
    ...wordList(AS_WRITTEN).map((written) => [written.toLowerCase().replaceAll('.', ''), written]),
    ['k8s', 'Kubernetes'],
  ])
}

/** Words, and how they are written whatever the case of the text around them. */
export const TITLE_WORDS: Readonly<Record<string, string>> = /* @__PURE__ */ titleWords()
