// Says for whom a page of our own has something loaded. The network process takes it out: no server hears of it.
#define LOADED_FOR "X-Orvek-Loaded-For"
