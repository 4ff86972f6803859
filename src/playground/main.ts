import '@/look/theme.css'
import { createApp } from 'vue'
import { openVault } from '@/services/storage/vault'
import Playground from './Playground.vue'

/** Pieces of the app at work on their own; it is no part of what is delivered. */
await openVault()
createApp(Playground).mount('#app')
