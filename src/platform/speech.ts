import { TextToSpeech } from '@capacitor-community/text-to-speech'

/** Reads a short text aloud and interrupts the previous one. Does nothing on phones without speech output. */
export const speak = (text: string) => void TextToSpeech.speak({ text, lang: 'zh-CN' }).catch(() => {})
