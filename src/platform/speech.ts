import { TextToSpeech } from '@capacitor-community/text-to-speech'

/** Says a short text in place of what is being said. A phone without a voice stays silent. */
export const handleVoicePlay = (text: string) => void TextToSpeech.speak({ text, lang: 'zh-CN' }).catch(() => {})
