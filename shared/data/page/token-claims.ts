import { decodeJwt, type TokenClaims } from '@quendal/auth/jwt'

/** Read, not verified: they name the person and grant nothing. */
export const tokenClaims = (token: string | null | undefined): TokenClaims | undefined => decodeJwt(token) ?? undefined
