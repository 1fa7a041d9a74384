/*
 * Builds the table of icons that can be drawn without a further load, keyed by the name a caller
 * asks for. The lucide-react components are gathered in one record, and each passes through
 * `asSetGlyph` when `staticIcons` is called; the two own glyphs join at the end as they are. The
 * resolver in `resolver.ts` takes both the table and the wrapped Zap.
 */
import { Activity, AlertCircle, Archive, AtSign, Award, BarChart, Bell, Bookmark, Box, Calendar, Check, ChevronDown, ChevronLeft, ChevronRight, ChevronUp, Circle, Clipboard, Clock, Cloud, Code, Columns, Compass, Copy, Cpu, CreditCard, Crosshair, Database, DollarSign, Download, Droplet, Edit, ExternalLink, Eye, EyeOff, File as FileIcon, FileText, Filter, Flag, Folder, Gift, Globe, Grid, HardDrive, Hash, Heart, HelpCircle, Hexagon, Home, Image as ImageIcon, Inbox, Info, Key, Layers, Layout, Link, List, Loader, Loader2, Lock as LockIcon, LogIn, LogOut, Mail, Map as MapIcon, MapPin, Maximize, Menu, MessageCircle, MessageSquare, Mic, Minimize, Minus, Moon, MoreHorizontal, MoreVertical, Move, Music, Navigation, Package, Paperclip, Pause, Percent, Phone, PieChart, Play, Plus, Power, RefreshCw, RotateCw, Save, Scissors, Search, Send, Server, Settings, Share, Shield, ShoppingCart, Sidebar, SkipForward, Smile, Square, Star, Sun, Tag, Tags, Target, Terminal, ThumbsDown, ThumbsUp, Trash, TrendingDown, TrendingUp, Triangle, Unlock, Upload, User, UserPlus, Users, Video, Volume2, Wind, X, Zap } from 'lucide-react'
import { asSetGlyph } from '../icon-set'
import type { IconComponent } from '../icon-component'
import { ListRowsGlyph, OrvekLogo } from './own-glyphs'

/**
 * The keys are the public lookup names. File, Image, Lock and Map are imported under aliases, so
 * the globals of those names stay usable here, while callers still ask for 'File' or 'Map'.
 */
const FROM_THE_SET = { Zap, Home, User, Settings, Search, Bell, Menu, X, ChevronDown, ChevronUp, ChevronLeft, ChevronRight, Plus, Minus, Edit, Trash, Check, AlertCircle, Info, HelpCircle, Eye, EyeOff, Copy, Download, Upload, Save, MoreVertical, MoreHorizontal, Filter, Calendar, Clock, Mail, Phone, MapPin, Link, ExternalLink, File: FileIcon, Folder, Image: ImageIcon, Video, Music, FileText, Database, Cloud, Server, Code, Terminal, Globe, Lock: LockIcon, Unlock, Shield, Key, LogIn, LogOut, UserPlus, Users, Star, Heart, Bookmark, Share, Send, MessageSquare, MessageCircle, Hash, AtSign, Paperclip, Mic, Volume2, Play, Pause, SkipForward, RefreshCw, RotateCw, Loader, Loader2, Circle, Square, Triangle, Hexagon, Package, Box, Archive, Inbox, Layers, Layout, Grid, List, Columns, Sidebar, Maximize, Minimize, Move, Scissors, Clipboard, PieChart, BarChart, TrendingUp, TrendingDown, Activity, Cpu, HardDrive, Power, Sun, Moon, Droplet, Wind, Tag, Tags, Flag, Award, Gift, ShoppingCart, CreditCard, DollarSign, Percent, Target, Crosshair, Navigation, Compass, Map: MapIcon, Smile, ThumbsUp, ThumbsDown }

/**
 * A function rather than a constant, so that wrapping waits for the call and importing the module
 * does no work.
 */
export const fallbackZap = (): IconComponent => asSetGlyph(Zap)

/** The icons that a built page draws without loading anything, by name. */
export function staticIcons(): Record<string, IconComponent> {
  // `as const` keeps each pair a tuple of name and component; without it the type would widen to
  // an array of either.
  const fromTheSet = Object.entries(FROM_THE_SET).map(([name, Icon]) => [name, asSetGlyph(Icon)] as const)
  // Later keys win in this spread, so an own glyph would replace an icon of the same name from the
  // set.
  return { ...Object.fromEntries(fromTheSet), OrvekLogo, SessionsList: ListRowsGlyph }
}
