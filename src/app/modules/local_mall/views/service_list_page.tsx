import { observer } from 'mobx-react-lite';
import { useController } from '@/app/core/navigation/use_controller';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { FilterBar } from '@/app/core/widgets/filter_bar';
import { KindStrip } from '@/app/core/widgets/goods/kind_strip';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { ServiceListController } from '../controllers/service_list_controller';
import { ProductList } from '../widgets/product_list';
import css from './mall.module.css';

export const ServiceListPage = observer(function ServiceListPage() {
  const list = useController(ServiceListController);
  const { title, kinds, kindId, products, sorts, sortType, tenants, tenantId } = list;
  return (
    <div className={`screen ${css.page}`}>
      <CommonAppBar title={title} />
      {(kinds.value ? kinds.value.length > 0 : !kinds.error) && (
        <KindStrip kinds={kinds.value} chosen={kindId} onChoose={list.selectHomeServiceSecondCategory} />
      )}
      <FilterBar
        filters={[
          {
            name: '选择服务商',
            options: tenants.length > 0 ? tenants : [{ value: '', label: '全部' }],
            chosen: tenantId,
            onChoose: list.updateHomeServiceListTenant,
          },
          { name: '智能排序', options: sorts, chosen: sortType, onChoose: list.updateHomeServiceListSort },
        ]}
      />
      <ScrollView className={`grow ${css.tall}`} onRefresh={products.refresh}>
        <ProductList products={products} />
      </ScrollView>
    </div>
  );
});
