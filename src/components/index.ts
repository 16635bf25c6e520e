/** Components that all templates can use without an import. */
import { defineAsyncComponent, h } from 'vue'
import './button'
import './field'
import AppIcon from '@/shell/AppIcon.vue'
import { pendingResponses } from '@/shell/overlays'
import { until } from '@/shell/popups'
import TitleBar from '@/shell/TitleBar.vue'
import { delay } from '@/utils/timing'
import AsyncContent from './AsyncContent.vue'
import ChangeNote from './ChangeNote.vue'
import ChoiceRow from './ChoiceRow.vue'
import ClassDrawer from './ClassDrawer.vue'
import FilterButton from './FilterButton.vue'
import FilterForm from './FilterForm.vue'
import GoodsLineCard from './GoodsLineCard.vue'
import GoodsPicture from './GoodsPicture.vue'
import KeyFigure from './KeyFigure.vue'
import ListState from './ListState.vue'
import MenuButton from './MenuButton.vue'
import NumberInput from './NumberInput.vue'
import PagedList from './PagedList.vue'
import PeriodButton from './PeriodButton.vue'
import PeriodPopup from './PeriodPopup.vue'
import PickerForm from './PickerForm.vue'
import PictureInput from './PictureInput.vue'
import PriceInput from './PriceInput.vue'
import ReportCard from './ReportCard.vue'
import SearchBox from './SearchBox.vue'
import StepInput from './StepInput.vue'
import SyncButton from './SyncButton.vue'
import WebPicture from './WebPicture.vue'

/** Loads a chart component. The first one downloads 450 KB, so it waits up to a second for pending responses. */
const lazyChart = <Component extends object>(load: () => Promise<Component>) =>
  defineAsyncComponent({
    async loader() {
      await Promise.race([until(() => !pendingResponses.size), delay(1000)])
      return load()
    },
    delay: 0,
    loadingComponent: () => h('div', { class: 'chart' }),
  })

export const globalComponents = {
  AppIcon,
  AsyncContent,
  GoodsLineCard,
  ChangeNote,
  ChoiceRow,
  EchartsLine: lazyChart(() => import('./EchartsLine.vue')),
  EchartsPie: lazyChart(() => import('./EchartsPie.vue')),
  FilterButton,
  FilterForm,
  GoodsPicture,
  KeyFigure,
  ListState,
  MenuButton,
  NumberInput,
  PagedList,
  PeriodButton,
  PickerForm,
  PictureInput,
  PriceInput,
  ReportCard,
  SearchBox,
  PeriodPopup,
  ClassDrawer,
  StepInput,
  SyncButton,
  TitleBar,
  WebPicture,
}
