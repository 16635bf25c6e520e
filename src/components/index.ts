/** What every screen is made of: usable in all templates without an import. */
import { defineAsyncComponent, h } from 'vue'
import './field'
import AppIcon from '@/shell/AppIcon.vue'
import { awaited } from '@/shell/cover'
import { until } from '@/shell/popups'
import TitleBar from '@/shell/TitleBar.vue'
import BoxShow from './BoxShow.vue'
import ChangeNote from './ChangeNote.vue'
import ChoiceRow from './ChoiceRow.vue'
import FilterButton from './FilterButton.vue'
import FilterForm from './FilterForm.vue'
import GoodsPicture from './GoodsPicture.vue'
import KeyFigure from './KeyFigure.vue'
import ListState from './ListState.vue'
import MenuButton from './MenuButton.vue'
import PagedList from './PagedList.vue'
import PeriodButton from './PeriodButton.vue'
import PickerForm from './PickerForm.vue'
import PictureInput from './PictureInput.vue'
import PriceInput from './PriceInput.vue'
import ReportCard from './ReportCard.vue'
import SearchBar from './SearchBar.vue'
import SearchBox from './SearchBox.vue'
import SelectDatePick from './SelectDatePick.vue'
import SelectGoodsClassify from './SelectGoodsClassify.vue'
import StepInput from './StepInput.vue'
import SyncButton from './SyncButton.vue'
import WebPicture from './WebPicture.vue'

/** Charts come with 450 KB, which the first one fetches. Figures that are on their way come before, unless they take long. */
const chart = <Component extends object>(load: () => Promise<Component>) =>
  defineAsyncComponent({
    async loader() {
      const second = new Promise((resolve) => setTimeout(resolve, 1000))
      await Promise.race([until(() => !awaited.size), second])
      return load()
    },
    delay: 0,
    loadingComponent: () => h('div', { class: 'chart' }),
  })

export const parts = {
  AppIcon,
  BoxShow,
  ChangeNote,
  ChoiceRow,
  EchartsLine: chart(() => import('./EchartsLine.vue')),
  EchartsPie: chart(() => import('./EchartsPie.vue')),
  FilterButton,
  FilterForm,
  GoodsPicture,
  KeyFigure,
  ListState,
  MenuButton,
  PagedList,
  PeriodButton,
  PickerForm,
  PictureInput,
  PriceInput,
  ReportCard,
  SearchBar,
  SearchBox,
  SelectDatePick,
  SelectGoodsClassify,
  StepInput,
  SyncButton,
  TitleBar,
  WebPicture,
}
