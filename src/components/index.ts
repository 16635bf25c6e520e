/** What every screen is made of: usable in all templates without an import. */
import AppIcon from '@/shell/AppIcon.vue'
import TitleBar from '@/shell/TitleBar.vue'
import GoodsPicture from './GoodsPicture.vue'
import ListState from './ListState.vue'
import PagedList from './PagedList.vue'
import PriceInput from './PriceInput.vue'
import StepInput from './StepInput.vue'

export const parts = { AppIcon, GoodsPicture, ListState, PagedList, PriceInput, StepInput, TitleBar }
