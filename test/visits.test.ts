import { ErrorReply } from '../backoffice/reply.ts'
import { type App, expect, test } from './app.ts'
import { choosePictures } from './pictures.ts'

const folder = '/pages/customer/customerInfo'

const widths = (app: App, pictures = '.van-uploader img') =>
  app.screen.locator(pictures).evaluateAll((images) => images.map((image) => (image as HTMLImageElement).naturalWidth))

test('a visit with two pictures is published only once', async ({ app }) => {
  await app.setPosition(30.2084, 120.2119)
  await app.open(`${folder}/visitRecord`)
  await app.button('新建日志').click()
  await app.button('发布').click()
  await app.toast('请选择客户')

  const customer = app.office.model.customers[3]
  await app.text('拜访客户').click()
  await app.button(customer.businessName).click()
  await app.button('确定').click()
  await app.text(customer.businessName).waitFor()

  await app.screen.getByPlaceholder('请输入').fill('新品试卖两箱')
  await choosePictures(app, [50, 700])
  await expect.poll(() => widths(app)).toEqual([50, 280])

  await app.text('定位').click()
  await app.button('确定').click()
  await app.text('保存为客户地址').click()

  await app.button('发布').dblclick()
  await app.page.getByRole('dialog').getByRole('button', { name: '确定' }).dblclick()
  await app.toast('操作成功')
  await app.text('新品试卖两箱').waitFor()
  await expect.poll(() => widths(app, 'article:first-child img')).toEqual([50, 280])
  expect(app.sent('addVisitRecordDock')).toEqual([
    {
      companyId: '100001',
      sysUserId: '101',
      userId: String(customer.id),
      status: '2',
      visitContent: '新品试卖两箱',
      positioningAddress: expect.stringContaining('江南大道16号'),
      positioningLongitudeAndLatitude: expect.stringMatching(/^120\.2\d+-30\.2\d+$/),
      isAddCustomerAddress: '1',
      visitRecordImageList: [
        { imageUrl: expect.stringContaining('/pictures/0'), imageSort: '0' },
        { imageUrl: expect.stringContaining('/pictures/1'), imageSort: '1' },
      ],
    },
  ])
  await app.screen.getByPlaceholder('请输入拜访内容').click()
  await app.text('新品试卖两箱').click()
  await app.text('日志详情').waitFor()
})

test('a draft that fails to load can’t be overwritten; its pictures keep their ids', async ({ app }) => {
  const draft = app.office.model.visits.find((visit) => visit.status === 1 && visit.visitRecordImageList.length === 3)!
  const [first, , last] = draft.visitRecordImageList.map(({ id }) => String(id))
  app.office.reply('getVisitRecordDockDetail', () => {
    throw new ErrorReply(300, '日志读取失败')
  })
  await app.open(`${folder}/editVisitRecord`, { id: draft.id })
  await app.toast('日志读取失败')
  expect(await app.screen.getByRole('button', { name: /发布|草稿|删除/ }).count()).toBe(0)

  app.office.reply('getVisitRecordDockDetail')
  await app.button('重试').click()
  await app.screen.locator('.van-uploader__preview-delete').nth(1).click()
  await choosePictures(app, [50, 2200])
  await app.toast('上传图片不能超过10M')
  await expect.poll(async () => (await widths(app)).length).toBe(3)
  await app.button('保存为草稿').click()
  await app.page.getByRole('dialog').getByRole('button', { name: '确定' }).click()
  await app.toast('操作成功')
  const [sent] = app.sent('editVisitRecordDock')
  expect(sent.userId).toBe(String(draft.userId))
  expect(sent.visitRecordImageList.map(({ id, imageSort }: Record<string, string>) => [id, imageSort])).toEqual([
    [first, '0'],
    [last, '1'],
    ['', '2'],
  ])
})

test('the visit list uses its saved filter until it is changed', async ({ app }) => {
  const savedFilter = { selectTimeImdex: 4, timeRange: ['2026-12-01 08:30', '2026-12-31 17:05'] }
  await app.open(`${folder}/visitRecord`, {}, { orderSearchInfo: savedFilter })
  await app.button('筛选').click()
  await app.text('2026-12-01 08:30').waitFor()
  await app.button('昨天').click()
  await app.button('草稿').click()
  await app.button('确定').click()
  const queries = () => app.sent('getVisitRecordDockList')
  expect(queries()[0]).toMatchObject({ startTime: '2026-12-01 08:30:00', endTime: '2026-12-31 17:05:59' })
  const yesterday = new Date(Date.now() - 86400000).toLocaleDateString('sv')
  await expect
    .poll(() => queries().at(-1))
    .toMatchObject({ startTime: `${yesterday} 00:00:00`, endTime: `${yesterday} 23:59:59`, statusList: ['1'] })
})
