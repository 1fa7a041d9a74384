// Who is signed in: sessions and their renewal, the person's organizations, the browser sign-in, the welcome screen.
// Pages take one module at a time, as `@quendal/auth/custody`; `desktop/` is for the desktop process alone.
export {}
