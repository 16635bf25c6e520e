/** What every screen is made of: usable in all templates without an import. */
import AppIcon from '@/shell/AppIcon.vue'
import TitleBar from '@/shell/TitleBar.vue'
import BoxShow from './BoxShow.vue'
import FilterButton from './FilterButton.vue'
import FilterForm from './FilterForm.vue'
import GoodsPicture from './GoodsPicture.vue'
import ListState from './ListState.vue'
import PagedList from './PagedList.vue'
import PickerForm from './PickerForm.vue'
import PictureInput from './PictureInput.vue'
import PriceInput from './PriceInput.vue'
import SearchBar from './SearchBar.vue'
import SearchBox from './SearchBox.vue'
import SelectDatePick from './SelectDatePick.vue'
import SelectGoodsClassify from './SelectGoodsClassify.vue'
import StepInput from './StepInput.vue'
import SyncButton from './SyncButton.vue'
import WebPicture from './WebPicture.vue'

export const parts = {
  AppIcon,
  BoxShow,
  FilterButton,
  FilterForm,
  GoodsPicture,
  ListState,
  PagedList,
  PickerForm,
  PictureInput,
  PriceInput,
  SearchBar,
  SearchBox,
  SelectDatePick,
  SelectGoodsClassify,
  StepInput,
  SyncButton,
  TitleBar,
  WebPicture,
}
