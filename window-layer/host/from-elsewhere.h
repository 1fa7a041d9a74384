// Marks a request that a stranger has brought about, though the engine takes it for the site's own. It stays over all redirects, and
// the network process takes it out: no server hears of it. `unheard-steps.ts` knows it by the same name.
#define FROM_ELSEWHERE "X-Orvek-From-Elsewhere"
